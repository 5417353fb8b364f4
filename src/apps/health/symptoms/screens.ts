export { EpisodeDrawPage } from './drawing/EpisodeDrawPage.tsx';
export { EpisodePage } from './episode/EpisodePage.tsx';
export { SymptomHistoryRoute } from './history/SymptomHistoryPage.tsx';
export { SymptomRoute } from './page/SymptomPage.tsx';
export { PlaceWizard } from './places/PlaceWizard.tsx';
export { SymptomsPage } from './SymptomsPage.tsx';
export { SymptomSetupRoute } from './setup/SymptomSetupPage.tsx';

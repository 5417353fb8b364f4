export { SkillChangePage } from './SkillChangePage.tsx';
export { SkillComparePage } from './SkillComparePage.tsx';
export { SkillEditPage } from './SkillEditPage.tsx';
export { SkillPage } from './SkillPage.tsx';
export { SkillsPage } from './SkillsPage.tsx';
export { SkillUsesPage } from './SkillUsesPage.tsx';
export { HeaderVersionsButton } from './SkillVersionsButton.tsx';

export { ApplyPage } from './applying/ApplyPage.tsx';
export { CompaniesPage } from './companies/CompaniesPage.tsx';
export { CompanyPage } from './companies/CompanyPage.tsx';
export { JobsLayout } from './JobsLayout.tsx';
export { LookingForPage } from './lookingFor/LookingForPage.tsx';
export { JobsOverviewPage } from './overview/JobsOverviewPage.tsx';
export { RolePage } from './roles/RolePage.tsx';
export { RolesPage } from './roles/RolesPage.tsx';

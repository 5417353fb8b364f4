export { SavedCompanyIcon } from './companies/CompanyLogo.tsx';
export { CompanyTrackingCard } from './sorting/CompanyTrackingCard.tsx';

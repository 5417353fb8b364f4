export { JournalDayPage } from './calendar/JournalDayPage.tsx';
export { JournalEntryPage } from './entry/JournalEntryPage.tsx';
export { JournalLayout } from './JournalLayout.tsx';
export { JournalPage } from './JournalPage.tsx';
export { ReflectionPage } from './reflection/ReflectionPage.tsx';

import { ChevronDown } from 'lucide-react';
import { useId } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { type AppEntry, currentSection, sectionHref } from '#/ui/app/app.ts';
import styles from './SectionStrip.module.css';

/** Where in the app a phone's user is, and the way to its other sections. */
export function SectionStrip({ app }: { app: AppEntry }) {
  const location = useLocation();
  const navigate = useNavigate();
  const listId = useId();
  const current = currentSection(app, location.pathname);

  const goTo = (id: string) => {
    const section = app.sections?.find((one) => one.id === id);
    if (section) navigate(sectionHref(section, location));
  };
  return (
    <nav aria-label={`${app.label} sections`} className={styles.strip}>
      <label htmlFor={listId}>Sections</label>
      <span className={styles.chooser}>
        <select
          id={listId}
          value={current?.id ?? ''}
          onChange={(event) => goTo(event.target.value)}
        >
          {!current && (
            <option value="" disabled>
              Choose section
            </option>
          )}
          {app.sections?.map((section) => (
            <option key={section.id} value={section.id}>
              {section.label}
            </option>
          ))}
        </select>
        <ChevronDown size={16} aria-hidden="true" />
      </span>
    </nav>
  );
}

import { useId } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { type AppEntry, currentSection, sectionHref } from '#/ui/app/app.ts';
import { Select } from '#/ui/kit/Select.tsx';
import styles from './SectionStrip.module.css';

/** On a phone: the current section of the app, and links to the others. */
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
      <Select
        id={listId}
        value={current?.id ?? ''}
        {...(!current && { placeholder: 'Choose section' })}
        options={(app.sections ?? []).map(({ id, label }) => ({ value: id, label }))}
        onChange={goTo}
      />
    </nav>
  );
}

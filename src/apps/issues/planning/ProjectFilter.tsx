/*
 * Lets the user narrow the issues to one project and shows how many open issues each choice holds.
 * Issues, statuses and projects come from the layout and are turned into memoized options. The
 * selected value is read and written separately, as the address text `project`.
 */
import { useMemo } from 'react';
import { useAddressText } from '#/ui/frame/useAddressText.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { useIssuesLayout } from '../issuesContext.ts';
import { isIssueClosed } from '../statuses.ts';
import { projectNamed, projectOptions } from './filters.ts';
import styles from './planning.module.css';

export function ProjectFilter() {
  const { allIssues, statuses, projects, project } = useIssuesLayout();
  // The router's address is updated late, and the select would jump back until then.
  const [selected, choose] = useAddressText('project');
  const options = useMemo(() => {
    const open = allIssues.filter((issue) => !isIssueClosed(issue, statuses));
    const countIn = (id: string) =>
      open.filter(({ project_id }) => String(project_id) === id).length;
    // Passing the chosen id on keeps an archived project in the list while it is selected. A
    // parameter that matches no project gets an option of its own below, so the select still has a
    // label for its value.
    const chosen = projectNamed(project, projects);
    return [
      { value: '', label: `All projects (${open.length} open)` },
      ...projectOptions(projects, chosen?.id).map(({ value, label }) => ({
        value,
        label: `${label} (${countIn(value)} open)`,
      })),
      ...(project && !chosen ? [{ value: project, label: 'Unavailable project' }] : []),
    ];
  }, [allIssues, statuses, projects, project]);
  return (
    <div className={styles.projectFilter}>
      <Select
        size="sm"
        aria-label="Filter by project"
        options={options}
        value={selected}
        onChange={choose}
      />
    </div>
  );
}

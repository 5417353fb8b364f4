/*
 * Draws the settings page for issues: one card lists the issue types, another the projects, and
 * each has a button that adds an entry. The page itself holds which dialog is open, while the rows
 * only call back to ask for one, so the same dialog serves both adding and editing. The dialogs
 * return nothing when they close, because both lists are drawn from the setup data.
 */
import { Plus } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { useIssueSetup } from '../collections.ts';
import { Folded } from '../Folded.tsx';
import look from '../issues.module.css';
import { useIssuesGround } from '../issuesContext.ts';
import { projectColor } from '../marks.tsx';
import { IssuesPageHeader } from '../planning/IssuesPageHeader.tsx';
import { type IssueProject, type IssueType, offeredProjects } from '../records.ts';
import { IssueProjectDialog } from './IssueProjectDialog.tsx';
import { IssueTypeDialog } from './IssueTypeDialog.tsx';
import styles from './settings.module.css';
import { IssueTypeSettingsRow, ProjectSettingsRow } from './settingsRows.tsx';

export function IssueSettingsPage() {
  const ground = useIssuesGround();
  // Until the setup query has data, the lists come from the issues context, so the page has
  // something to show at once.
  const { issueTypes, projects } = useIssueSetup().data ?? ground;
  // One value holds three states: undefined is closed, {} is open for a new type, and { type } is
  // open for that type. The dialog is mounted only while this is set, so each opening starts with
  // fresh state.
  const [typeDialog, setTypeDialog] = useState<{ type?: IssueType }>();
  const [projectDialog, setProjectDialog] = useState<{ project?: IssueProject }>();
  const archived = projects.filter(({ archived_at }) => archived_at);
  // The color is worked out against all projects, not just the listed ones, so archived and
  // offered rows are colored on the same basis.
  const projectRows = (listed: IssueProject[]) => (
    <ul className={look.list}>
      {listed.map((project) => (
        <ProjectSettingsRow
          key={project.id}
          project={project}
          color={projectColor(project, projects)}
          onRename={() => setProjectDialog({ project })}
        />
      ))}
    </ul>
  );
  return (
    <>
      <IssuesPageHeader title="Settings" subtitle="Types and projects for your issues" />
      <Section
        title="Issue types"
        text="Name, icon, color and the description a new issue starts with."
        addLabel="Add issue type"
        onAdd={() => setTypeDialog({})}
      >
        <ul className={look.list}>
          {issueTypes.map((type) => (
            <IssueTypeSettingsRow
              key={type.id}
              type={type}
              onEdit={() => setTypeDialog({ type })}
            />
          ))}
        </ul>
      </Section>
      <Section
        title="Projects"
        text="The key starts every identifier, such as OST-12."
        addLabel="New project"
        onAdd={() => setProjectDialog({})}
      >
        {projectRows(offeredProjects(projects))}
        {archived.length > 0 && <Folded label="Archived projects">{projectRows(archived)}</Folded>}
      </Section>
      {typeDialog && <IssueTypeDialog {...typeDialog} onClose={() => setTypeDialog(undefined)} />}
      {projectDialog && (
        <IssueProjectDialog {...projectDialog} onClose={() => setProjectDialog(undefined)} />
      )}
    </>
  );
}

interface SectionProps {
  title: string;
  text: string;
  addLabel: string;
  onAdd: () => void;
  children: ReactNode;
}

/**
 * The title is also the accessible name of the section, so the two cards on the page need
 * different titles.
 */
function Section({ title, text, addLabel, onAdd, children }: SectionProps) {
  return (
    <section className={classes(look.card, look.stack)} aria-label={title}>
      <div className={look.head}>
        <div className={styles.about}>
          <h2 className={look.heading}>{title}</h2>
          <p className={look.muted}>{text}</p>
        </div>
        <Button variant="ghost" size="sm" onClick={onAdd}>
          <Plus size={14} aria-hidden="true" />
          {addLabel}
        </Button>
      </div>
      {children}
    </section>
  );
}

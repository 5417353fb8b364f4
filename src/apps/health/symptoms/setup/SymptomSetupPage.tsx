/*
 * Lets the user set up one symptom, at an address that may also name a section or a tag group. The
 * route component reads the symptom and mounts the page once there is data. The page then draws
 * the `symptom` that `useSetup` returns, not the one that was read, and its children send their
 * edits back through `change` as partial records such as `{ reminders }`.
 */
import { useNavigate, useParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { capitalised } from '#/ui/kit/texts.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import type { Symptom, TagGroup } from '../../records.ts';
import { useSetup, useSymptomAsRead } from '../client.ts';
import { setupPath, trailTo } from '../paths.ts';
import { defaultFlareReminders } from '../records.ts';
import { DailyQuestionReminders } from './DailyQuestionReminders.tsx';
import { FlareRemindersSection } from './FlareRemindersSection.tsx';
import { withoutGroup } from './groups.ts';
import { MainSetup } from './MainSetup.tsx';
import styles from './setup.module.css';
import { TagGroupEditor } from './TagGroupEditor.tsx';

export function SymptomSetupRoute() {
  const { symptom: uuid = '', section, group } = useParams();
  const read = useSymptomAsRead(uuid);
  // Data wins over an error: if a later read fails, the page stays open and `hasReadFailed` adds a
  // notice to it.
  if (read.data) {
    // The key changes with the symptom, section or group, so moving between them mounts a new page
    // without the state of the last one.
    return (
      <SymptomSetupPage
        key={[uuid, section, group].join('/')}
        read={read.data}
        hasReadFailed={read.isError}
        section={section}
        groupUuid={group}
      />
    );
  }
  // There is no data here, so `Loaded` serves for its loading and failure texts, and its child
  // draws nothing.
  return (
    <PageFrame instrument breadcrumbs={[...trailTo(uuid, undefined), { label: 'Set up' }]}>
      <Loaded read={read} loading="Loading symptom…" failed="Could not load this symptom.">
        {() => null}
      </Loaded>
    </PageFrame>
  );
}

interface SymptomSetupPageProps {
  read: Symptom;
  hasReadFailed: boolean;
  section: string | undefined;
  groupUuid: string | undefined;
}

/** There is no Save button: every change is saved at once. */
function SymptomSetupPage({ read, hasReadFailed, section, groupUuid }: SymptomSetupPageProps) {
  const navigate = useNavigate();
  const { symptom, change, refused } = useSetup(read);
  const main = { label: `Set up ${symptom.name}`, path: setupPath(symptom) };
  // Undefined without a `groupUuid`, but also for a uuid that is not in the list, such as that of
  // a removed group; the page then goes by `section`.
  const group = symptom.groups.find(({ uuid }) => uuid === groupUuid);
  const replaceGroup = (changed: TagGroup) =>
    change({ groups: symptom.groups.map((old) => (old.uuid === changed.uuid ? changed : old)) });

  const page = subPage();
  function subPage() {
    if (group) {
      // Replacing the history entry keeps Back from returning to the address of the removed group.
      const remove = () =>
        change(withoutGroup(symptom, group.uuid), () => navigate(main.path, { replace: true }));
      const content = <TagGroupEditor group={group} onChange={replaceGroup} onRemove={remove} />;
      return { title: group.name, content };
    }
    if (section === 'reminders') {
      const content = (
        <DailyQuestionReminders
          reminders={symptom.reminders}
          onChange={(reminders) => change({ reminders })}
        />
      );
      return { title: `${symptom.name} reminders`, content };
    }
    if (section === 'flare-reminders') {
      const content = (
        <FlareRemindersSection
          symptom={symptom}
          value={symptom.flare_reminders ?? defaultFlareReminders()}
          onChange={(flare_reminders) => change({ flare_reminders })}
        />
      );
      return { title: `${capitalised(symptom.episode_word)} reminders`, content };
    }
    return undefined;
  }

  // A sub-page gets the main setup as a step with a path, to go back by; on the main setup itself
  // that step comes last and has no path.
  const steps = page ? [main, { label: page.title }] : [{ label: main.label }];
  return (
    <PageFrame instrument breadcrumbs={[...trailTo(symptom.uuid, symptom), ...steps]}>
      <div className={styles.form}>
        {hasReadFailed && <ReadFailure>Could not load this symptom.</ReadFailure>}
        {page?.content ?? <MainSetup symptom={symptom} onChange={change} />}
        <HealthSaveFailure saving={refused} stays />
      </div>
    </PageFrame>
  );
}

/*
 * Draws the start page of the Feelings set-up: levels, feelings and tags, each list followed by a
 * button that adds one, and the reminders last. Pressing an item opens its editor under the item's
 * uuid. Rows of levels and chips of tags are inert while their uuid is unsaved, so nobody opens an
 * editor for an item under a passing uuid. An add button navigates with `begins` in the location
 * state, which is the cue for the new-item hook to send the first save.
 */
import { Plus, Sun } from 'lucide-react';
import { Link, useNavigate } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { useFeelingsReminders } from '../client.ts';
import styles from '../feelings.module.css';
import { LinkRow } from '../LinkRow.tsx';
import { FeelingButtons } from '../moments/FeelingButtons.tsx';
import { newItemPath, setupItemPath } from '../paths.ts';
import { type FeelingsSetup, offered, type SetupKind } from '../records.ts';
import { Section } from '../Section.tsx';
import { FeelingRemindersSection, remindersAnchor } from './FeelingRemindersSection.tsx';

export function SetupOverview({ setup }: { setup: FeelingsSetup }) {
  const navigate = useNavigate();
  // Undefined while the reminders load and also when none has the kind `day_overall`. The row then
  // says just "once a day", so that it does not claim "no reminder" before that is known. With an
  // enabled reminder at 21:00 it reads "once a day · 21:00".
  const overall = useFeelingsReminders().data?.reminders.find(({ kind }) => kind === 'day_overall');
  return (
    <>
      <Section title="Levels" aside="how often · reminder">
        <div className={styles.rows}>
          {offered(setup.levels).map(({ uuid, icon, colour, name, rhythm, reminder_time }) => (
            <LinkRow
              key={uuid}
              to={setupItemPath('levels', uuid)}
              inert={isUnsaved(uuid)}
              icon={<AppIcon icon={icon} color={colour} size="md" />}
              name={name}
              detail={`${rhythm === 'once_a_day' ? 'once a day' : 'through the day'} · ${reminder_time ?? 'no reminder'}`}
            />
          ))}
          <LinkRow
            to={{ hash: remindersAnchor }}
            replace
            onClick={() => document.getElementById(remindersAnchor)?.scrollIntoView()}
            icon={<Sun size={18} aria-hidden="true" />}
            name="The day overall"
            detail={
              overall
                ? `once a day · ${overall.enabled ? overall.time : 'no reminder'}`
                : 'once a day'
            }
          />
        </div>
        <AddButton kind="levels" />
      </Section>
      <Section title="Feelings" aside="Press one to change word, colour, icon">
        <FeelingButtons
          feelings={setup.feelings}
          onPress={({ uuid }) => navigate(setupItemPath('feelings', uuid))}
        />
        <AddButton kind="feelings" />
      </Section>
      <Section title="Tags">
        <div className={styles.chips}>
          {setup.tags
            .filter((tag) => !tag.archived)
            .map(({ uuid, label }) => (
              <Link
                key={uuid}
                className={styles.chip}
                to={setupItemPath('tags', uuid)}
                inert={isUnsaved(uuid)}
              >
                {label}
              </Link>
            ))}
        </div>
        <AddButton kind="tags" />
      </Section>
      <FeelingRemindersSection levels={setup.levels} />
    </>
  );
}

/**
 * The keys have to match `SetupKind`, because `AddButton` looks its label up by kind.
 */
const addLabels = { levels: 'Add a level', feelings: 'Add a feeling', tags: 'Add a tag' };

/** Opens the new one at once, so that one can type its name. */
function AddButton({ kind }: { kind: SetupKind }) {
  // The button only navigates: the item is created by the page that opens, not here.
  const navigate = useNavigate();
  return (
    <Button
      variant="ghost"
      size="sm"
      className={styles.start}
      onClick={() => navigate(newItemPath(kind), { state: { begins: true } })}
    >
      <Plus size={16} aria-hidden="true" />
      {addLabels[kind]}
    </Button>
  );
}

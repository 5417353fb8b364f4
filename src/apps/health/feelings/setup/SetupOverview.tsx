import { Plus, Sun } from 'lucide-react';
import { useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { useCreateDefinition, useFeelingsReminders } from '../client.ts';
import styles from '../feelings.module.css';
import { LinkRow } from '../LinkRow.tsx';
import { FeelingButtons } from '../moments/FeelingButtons.tsx';
import { setupItemPath } from '../paths.ts';
import { type FeelingsSetup, offered, type SetupKind } from '../records.ts';
import { Section } from '../Section.tsx';
import { FeelingRemindersSection, remindersAnchor } from './FeelingRemindersSection.tsx';

export function SetupOverview({ setup }: { setup: FeelingsSetup }) {
  const navigate = useNavigate();
  const overall = useFeelingsReminders().data?.reminders.find(({ kind }) => kind === 'day_overall');
  return (
    <>
      <Section title="Levels" aside="how often · reminder">
        <div className={styles.rows}>
          {offered(setup.levels).map(({ uuid, icon, colour, name, rhythm, reminder_time }) => (
            <LinkRow
              key={uuid}
              to={setupItemPath('levels', uuid)}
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
        <AddButton kind="levels" setup={setup} />
      </Section>
      <Section title="Feelings" aside="Press one to change word, colour, icon">
        <FeelingButtons
          feelings={setup.feelings}
          onPress={({ uuid }) => navigate(setupItemPath('feelings', uuid))}
        />
        <AddButton kind="feelings" setup={setup} />
      </Section>
      <Section title="Tags">
        <div className={styles.chips}>
          {setup.tags
            .filter((tag) => !tag.archived)
            .map(({ uuid, label }) => (
              <Link key={uuid} className={styles.chip} to={setupItemPath('tags', uuid)}>
                {label}
              </Link>
            ))}
        </div>
        <AddButton kind="tags" setup={setup} />
      </Section>
      <FeelingRemindersSection levels={setup.levels} />
    </>
  );
}

const common = { colour: 0, archived: false };

/** How new ones start. */
const newDefinitions = {
  levels: {
    ...common,
    name: 'New level',
    icon: 'icon:activity',
    low_word: 'Low',
    high_word: 'High',
    rhythm: 'through_day',
    high_is_good: true,
    reminder_time: null,
  },
  feelings: { ...common, name: 'New feeling', icon: 'icon:heart', pleasant: false },
  tags: { label: 'New tag', icon: 'icon:circle', archived: false },
} as const;

const addLabels = { levels: 'Add a level', feelings: 'Add a feeling', tags: 'Add a tag' };

function AddButton({ kind, setup }: { kind: SetupKind; setup: FeelingsSetup }) {
  const navigate = useNavigate();
  const order = kind === 'tags' ? undefined : setup[kind].length;
  const create = useCreateDefinition(kind, order, {
    ifFailed: 'Could not add this to the Feelings set-up.',
  });
  const [isOpening, setOpening] = useState(false);
  const add = () =>
    create.mutateAndOpen(newDefinitions[kind], ({ uuid }) => {
      setOpening(true);
      navigate(setupItemPath(kind, uuid));
    });
  return (
    <>
      <Button
        variant="ghost"
        size="sm"
        className={styles.start}
        busy={isOpening || create}
        onClick={add}
      >
        <Plus size={16} aria-hidden="true" />
        {addLabels[kind]}
      </Button>
      <HealthSaveFailure saving={create} />
    </>
  );
}

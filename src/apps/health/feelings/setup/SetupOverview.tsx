import { Plus, Sun } from 'lucide-react';
import { Link, useNavigate } from 'react-router';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import { useHealthMutation } from '../../client.ts';
import {
  createFeeling,
  createFeelingLevel,
  createFeelingTag,
  useDefinitionMade,
  useFeelingsReminders,
} from '../client.ts';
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
  const create = useHealthMutation((kind: SetupKind) => createItem(kind, setup), {
    madeIn: useDefinitionMade(),
  });
  const add = (kind: SetupKind) =>
    create.mutate(kind, { onSuccess: ({ uuid }) => navigate(setupItemPath(kind, uuid)) });
  const addButton = (kind: SetupKind, label: string) => (
    <Button
      variant="ghost"
      size="sm"
      className={styles.start}
      busy={create.isPending || create.isSuccess}
      onClick={() => add(kind)}
    >
      <Plus size={16} aria-hidden="true" />
      {label}
    </Button>
  );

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
        {addButton('levels', 'Add a level')}
      </Section>
      <Section title="Feelings" aside="Press one to change word, colour, icon">
        <FeelingButtons
          feelings={setup.feelings}
          onPress={({ uuid }) => navigate(setupItemPath('feelings', uuid))}
        />
        {addButton('feelings', 'Add a feeling')}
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
        {addButton('tags', 'Add a tag')}
      </Section>
      <FeelingRemindersSection levels={setup.levels} />
      <WriteFailure comesIntoView write={create}>
        Could not save. Try again.
      </WriteFailure>
    </>
  );
}

function createItem(kind: SetupKind, setup: FeelingsSetup): Promise<{ uuid: string }> {
  if (kind === 'tags')
    return createFeelingTag({ label: 'New tag', icon: 'icon:circle', archived: false });
  const common = { colour: 0, order: setup[kind].length, archived: false };
  if (kind === 'feelings') {
    return createFeeling({ ...common, name: 'New feeling', icon: 'icon:heart', pleasant: false });
  }
  return createFeelingLevel({
    ...common,
    name: 'New level',
    icon: 'icon:activity',
    low_word: 'Low',
    high_word: 'High',
    rhythm: 'through_day',
    high_is_good: true,
    reminder_time: null,
  });
}

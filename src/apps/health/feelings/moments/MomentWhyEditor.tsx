/*
 * Edits what lies behind one moment: a slider for each level, the tags and a note.
 * `useMomentDraft` holds the changes and saves them, so there is no save button; this component
 * lays the draft over the earlier readings and shows a failed save beside the control it came
 * from. Removal is handed in by the page and reported separately.
 */
import { Fragment, useState } from 'react';
import { formatClockTime, formatDayLabel } from '#/ui/dates/dates.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import type { useRemoveMoment } from '../client.ts';
import shared from '../feelings.module.css';
import { leftAtText, wasText } from '../levels/hints.ts';
import { LevelSlider } from '../levels/LevelSlider.tsx';
import { throughDayLevels } from '../records.ts';
import { Section } from '../Section.tsx';
import { TryAgain } from '../TryAgain.tsx';
import { tint } from '../tint.ts';
import styles from './moments.module.css';
import { TagPicker } from './TagPicker.tsx';
import type { KeptMoment } from './useKeptMoment.ts';
import { useMomentDraft } from './useMomentDraft.ts';

interface MomentWhyEditorProps extends KeptMoment {
  removal: ReturnType<typeof useRemoveMoment>;
  onRemove: () => void;
}

/** A saved moment on one page: its levels, tags and note. */
export function MomentWhyEditor(props: MomentWhyEditorProps) {
  const { moment, day, setup, removal, onRemove } = props;
  // Kept from the first render: later `previous` props are ignored, so "was …" goes on naming the
  // value from before this edit. Another moment therefore needs a remount.
  const [previous] = useState(props.previous);
  const drafting = useMomentDraft(moment, removal.isPending);
  const { draft, save, control } = drafting;
  const { feeling } = moment;
  // `control` names the control that the save belongs to. The names passed in differ ("tags",
  // "note", "level-" with a uuid), so the retry shows in one place at most.
  const failureOf = (by: string) => by === control && <TryAgain saving={save} />;

  return (
    <>
      <div className={classes(styles.moment, shared.tinted)} style={tint(feeling.colour)}>
        <AppIcon icon={feeling.icon} color={feeling.colour} variant="tile" size="lg" />
        <span className={shared.words}>
          <strong>{feeling.name}</strong>
          <span>
            {formatDayLabel(day.date)} {formatClockTime(moment.at)} · kept
          </span>
        </span>
      </div>
      <Button
        variant="ghost"
        className={classes(shared.start, forms.last)}
        busy={removal}
        onClick={onRemove}
      >
        Remove this moment
      </Button>
      <HealthSaveFailure saving={removal} className={forms.last} />
      <Section title="What is behind it" aside="all optional">
        {throughDayLevels(setup.levels).map((level) => {
          // Undefined as long as the level isn't moved in this draft. With an earlier reading of
          // 40 the slider stands at 40 and the hint says when it was left; moved to 65, it stands
          // at 65 and the hint turns to "moved now · was …". A move to 0 counts too, as only null
          // and undefined fall through.
          const value = draft.levels[level.uuid];
          // A level without an earlier reading starts as "Not set", without a hint.
          const before = previous.get(level.uuid);
          return (
            <Fragment key={level.uuid}>
              <LevelSlider
                level={level}
                value={value ?? before?.details.value ?? null}
                hint={
                  value === undefined ? leftAtText(before) : `moved now${wasText(level, before)}`
                }
                onCommit={(moved) => drafting.setLevel(level.uuid, moved)}
              />
              {failureOf(`level-${level.uuid}`)}
            </Fragment>
          );
        })}
        <TagPicker
          tags={setup.tags}
          selected={draft.tag_uuids}
          creating={drafting.creatingTag}
          onChange={drafting.setTags}
        />
        {failureOf('tags')}
        <GrowingTextArea {...drafting.note} />
        {failureOf('note')}
        <p className={shared.quiet}>
          Leave now and the feeling stays kept; the why can be added later from the Feelings page.
        </p>
      </Section>
    </>
  );
}

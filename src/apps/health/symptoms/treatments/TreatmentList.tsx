/*
 * Lists a symptom's remedies as buttons with their schedules in words, and opens `TreatmentEditor`
 * for the pressed one or for a new one. What is open is held in `edited` as an id, and the remedy
 * itself is looked up in the read data on each render. The editor is mounted only while `edited`
 * is set, so each opening starts a fresh one.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { classes } from '#/ui/kit/classes.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import type { Symptom } from '../../records.ts';
import { scheduleText } from '../../remedies/treatmentTexts.ts';
import { Chevron } from '../LinkRow.tsx';
import look from '../symptoms.module.css';
import { TreatmentEditor } from './TreatmentEditor.tsx';
import { useNamedRemedies } from './useNamedRemedies.ts';

/** A symptom's remedies; pressing one opens its schedule. */
export function TreatmentList({ symptom }: { symptom: Symptom }) {
  // A remedy that is still unsaved is listed, but its button is disabled until it has a saved id.
  const read = useNamedRemedies(symptom.uuid);
  // Three states: `undefined` is closed, `{}` is a new treatment, and `{ uuid }` is an existing
  // one. With `{}` the lookup finds no remedy, and the editor takes that `undefined` as new.
  const [edited, setEdited] = useState<{ uuid?: string }>();
  return (
    <Panel name="When it flares" framed={false}>
      <div className={look.rows}>
        <Loaded read={read} loading="Loading treatments…" failed="Could not load treatments.">
          {(remedies) =>
            remedies.map((remedy) => (
              <button
                key={remedy.uuid}
                type="button"
                className={look.row}
                disabled={symptom.archived || isUnsaved(remedy.uuid)}
                onClick={() => setEdited({ uuid: remedy.uuid })}
              >
                <span className={look.words}>
                  <span>
                    {remedy.name}
                    <span className={look.quiet}>
                      {' · '}
                      {remedy.schedule ? scheduleText(remedy.schedule) : 'When needed'}
                    </span>
                  </span>
                </span>
                <Chevron />
              </button>
            ))
          }
        </Loaded>
        <button
          type="button"
          className={classes(look.row, look.adds)}
          disabled={symptom.archived}
          onClick={() => setEdited({})}
        >
          <Plus size={16} aria-hidden="true" />
          Add a treatment
        </button>
      </div>
      {edited && (
        <TreatmentEditor
          symptom={symptom}
          remedy={read.data?.find(({ uuid }) => uuid === edited.uuid)}
          onClose={() => setEdited(undefined)}
        />
      )}
    </Panel>
  );
}

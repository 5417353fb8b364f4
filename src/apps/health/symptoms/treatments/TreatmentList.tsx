import { Plus } from 'lucide-react';
import { useState } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import type { Symptom } from '../../records.ts';
import { useSymptomRemedies } from '../../remedies/client.ts';
import type { Remedy } from '../../remedies/records.ts';
import { scheduleText } from '../../remedies/treatmentTexts.ts';
import { Chevron } from '../LinkRow.tsx';
import look from '../symptoms.module.css';
import { TreatmentEditor } from './TreatmentEditor.tsx';

/** A symptom's remedies, each opening its schedule. */
export function TreatmentList({ symptom }: { symptom: Symptom }) {
  const [edited, setEdited] = useState<{ remedy?: Remedy }>();
  return (
    <Panel name="When it flares" framed={false}>
      <div className={look.rows}>
        <Loaded
          read={useSymptomRemedies(symptom.uuid)}
          loading="Loading treatments…"
          failed="Could not load treatments."
        >
          {(remedies) =>
            remedies.map((remedy) => (
              <button
                key={remedy.uuid}
                type="button"
                className={look.row}
                disabled={symptom.archived}
                onClick={() => setEdited({ remedy })}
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
          remedy={edited.remedy}
          onClose={() => setEdited(undefined)}
        />
      )}
    </Panel>
  );
}

/*
 * Shows the form that starts recording on a device, with a list of what is and is not recorded.
 * The name and the action belong to the setup state passed in, so this card keeps no state of its
 * own. Submitting runs the 'record' action, and the button and the loading line follow its
 * progress.
 */
import { FormField } from '#/ui/fields/FormField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import styles from '../time.module.css';
import type { RecorderCardProps } from './RecorderStatusCard.tsx';
import recording from './recording.module.css';

/**
 * Keyed by recorder kind. The inner keys are shown as headings, and the headings and lines also
 * serve as React keys, so each must be unique within its list. These are statements to the user:
 * change them together with what the recorders collect.
 */
const promises = {
  phone: {
    Recorded: ['App name and package id', 'When each app was on screen, and for how long'],
    'Never recorded': [
      'No screenshots or keystrokes',
      'No screen contents, messages, URLs or window titles',
    ],
  },
  computer: {
    Recorded: ['App id and window title', 'Start and end of each focus'],
    'Never recorded': ['No screenshots or keystrokes', 'No URLs or private windows'],
  },
};

export function RecorderSetupCard({
  kind,
  check,
  setup: { name, setName, action },
}: RecorderCardProps) {
  return (
    <SectionCard title={check.title}>
      <form
        className={styles.stack}
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          // Only the action's name is passed here. The typed device name stays in the setup state,
          // and the button is disabled while it is blank or only spaces.
          action.mutate('record');
        }}
      >
        <Notice tone="info">{check.body}</Notice>
        <div className={styles.pair}>
          {Object.entries(promises[kind]).map(([heading, lines]) => (
            <div key={heading} className={recording.promise}>
              <h3>{heading}</h3>
              <ul>
                {lines.map((line) => (
                  <li key={line}>{line}</li>
                ))}
              </ul>
            </div>
          ))}
        </div>
        {kind === 'phone' && (
          <p className={styles.muted}>
            Ostrel imports everything Android still keeps, usually about a week. Existing Time
            ignore rules also apply to this phone.
          </p>
        )}
        <FormField label={kind === 'phone' ? 'Phone name' : 'Computer name'}>
          <TextInput value={name} onChange={setName} maxLength={60} />
        </FormField>
        <div>
          <Button type="submit" busy={action} disabled={!name.trim()}>
            Record this {kind}
          </Button>
        </div>
        {action.isPending && <LoadingLine>Setting up recording…</LoadingLine>}
      </form>
    </SectionCard>
  );
}

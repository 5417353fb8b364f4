/*
 * Offers the reflection presets as radio buttons and starts a check-in with the chosen one. The
 * choice is kept in local storage and falls back to a default while nothing fitting is stored.
 * Starting only navigates: the whole preset travels in the router state, and the page that opens
 * takes it from there.
 */
import { ArrowRight } from 'lucide-react';
import { useId, useState } from 'react';
import { useNavigate } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useJournalStatus } from '#/ui/voice/client.ts';
import styles from '../journal.module.css';
import { newReflectionPath } from '../paths.ts';
import { defaultPresetKey } from '../records.ts';
import { useReflectionPresets } from '../reflection/client.ts';

const choiceKey = 'journal.preset';

export function CheckInChooser() {
  const { local } = usePlatform().storage;
  const navigate = useNavigate();
  // Radio buttons with the same name exclude each other across the page, so each chooser needs a
  // name of its own.
  const group = useId();
  const presets = useReflectionPresets();
  const [stored, setStored] = useState(() => local.get(choiceKey));
  const presetOf = (wanted: string | null) => presets.data?.find(({ key }) => key === wanted);
  // A stored key may belong to a preset that isn't offered any more. Then the default preset is
  // taken, and if that is missing too, the first in the list. Undefined until the presets are
  // read, which keeps the button disabled.
  const chosen = presetOf(stored) ?? presetOf(defaultPresetKey) ?? presets.data?.[0];
  // Taken as configured until the status is known, so that the hint for admins doesn't flash up
  // while loading.
  const configured = useJournalStatus().data?.interview_configured ?? true;
  // The state redraws the buttons now; the storage serves the next time the chooser is mounted.
  const choose = (key: string) => {
    setStored(key);
    local.set(choiceKey, key);
  };
  return (
    <section aria-label="Choose a check-in" className={styles.stack}>
      <div role="radiogroup" aria-label="Check-in type" className={styles.presets}>
        {presets.data?.map(({ key, name, opening_question }) => (
          <label key={key} className={styles.preset}>
            <input
              type="radio"
              className="visuallyHidden"
              name={group}
              checked={key === chosen?.key}
              onChange={() => choose(key)}
            />
            <strong>{name}</strong>
            <br />
            {opening_question}
          </label>
        ))}
      </div>
      {presets.isError && (
        <ReadFailure isFirst={!presets.data} action={{ label: 'Try again', run: presets.refetch }}>
          Could not load check-ins.
        </ReadFailure>
      )}
      <div className={styles.row}>
        <p className={classes(styles.quiet, styles.rest)}>
          {configured
            ? "Ostrel asks a few questions. Answer by typing or speaking, then review the page before it's saved."
            : 'Ask an admin to configure DeepSeek in Settings'}
        </p>
        <Button
          size="sm"
          disabled={!configured || !chosen}
          onClick={() => navigate(newReflectionPath(), { state: { preset: chosen } })}
        >
          Start check-in <ArrowRight size={16} aria-hidden="true" />
        </Button>
      </div>
    </section>
  );
}

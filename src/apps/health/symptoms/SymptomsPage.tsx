/*
 * Shows the symptoms of today's read in two layers: first those with an open episode, then a card
 * for each one, and the form for a new one at the end. The page only reads the day and frames it,
 * while `Symptoms` does the arranging once there is data. An added symptom appears at once, since
 * `useSymptomDay` includes those that are still being saved.
 */
import { Zap } from 'lucide-react';
import { isUnsaved } from '#/platform/randomId.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { AFrameLater } from '#/ui/page/AFrameLater.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { HealthTypeLabel } from '../HealthTypeLabel.tsx';
import type { Symptom } from '../records.ts';
import { useSymptomDay } from './client.ts';
import { SymptomEpisodes } from './going/SymptomEpisodes.tsx';
import { NewSymptomForm } from './NewSymptomForm.tsx';
import { shownSymptoms } from './records.ts';
import { SymptomCard } from './SymptomCard.tsx';
import styles from './SymptomsPage.module.css';

/** Open episodes, and a card for every symptom. */
export function SymptomsPage() {
  // The day is worked out anew with each render, so one after midnight reads the new day.
  const today = useSymptomDay(toIsoDate(useNow()));
  return (
    <PageFrame instrument breadcrumbs={[{ label: 'Symptoms', icon: 'health:episode' }]}>
      <Loaded
        read={today}
        loading="Loading symptoms…"
        failed="Could not load symptoms. Try again."
        canRetry
      >
        {(day) => <Symptoms symptoms={shownSymptoms(day.symptoms)} />}
      </Loaded>
    </PageFrame>
  );
}

function Symptoms({ symptoms }: { symptoms: Symptom[] }) {
  // These symptoms appear twice: here with their controls at the top, and again in their cards
  // below, which contain the same `SymptomEpisodes`.
  const going = symptoms.filter((symptom) => symptom.open_episodes.length > 0);
  // A card is inert until its symptom is saved: it can be seen, but neither clicked nor focused.
  // The empty state doesn't replace the form, which is rendered with or without symptoms.
  return (
    <>
      {symptoms.length === 0 && (
        <EmptyState icon={Zap} title="Add a symptom to start tracking episodes." />
      )}
      {going.length > 0 && (
        <section aria-label="Open episodes" className={styles.going}>
          {going.map((symptom) => (
            <div key={symptom.uuid}>
              <h2 className={styles.name}>
                <HealthTypeLabel type="episode">{symptom.name}</HealthTypeLabel>
              </h2>
              <SymptomEpisodes symptom={symptom} />
            </div>
          ))}
        </section>
      )}
      <AFrameLater>
        <div className={styles.cards}>
          {symptoms.map((symptom) => (
            <div key={symptom.uuid} style={{ display: 'grid' }} inert={isUnsaved(symptom.uuid)}>
              <SymptomCard symptom={symptom} />
            </div>
          ))}
        </div>
        {/* In one place, also for the first symptom: the next one may be half typed by then. */}
        <NewSymptomForm />
      </AFrameLater>
    </>
  );
}

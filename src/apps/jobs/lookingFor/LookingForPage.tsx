/*
 * Lays out the user's job-search profile as editable panels, once JobsLoadState hands over the
 * loaded profile. The text and pay fields are AutosaveFields that share records made by
 * storedProfile, so no submit step ties them together. The looking mode is the exception: its
 * radio buttons send a profile edit through useProfileChanges. PlacesEditor, FlagLists and
 * RulesPanel get no profile from here and do their own reading.
 */
import { editTo } from '#/api/merging.ts';
import forms from '#/ui/kit/forms.module.css';
import { Panel } from '#/ui/page/Panel.tsx';
import { AutosaveField } from '../AutosaveField.tsx';
import { storedProfile, useJobsProfile, useProfileChanges } from '../client.ts';
import { JobsLoadState, SaveFailureLine } from '../JobsLoadState.tsx';
import { JobsPageFrame } from '../JobsPageFrame.tsx';
import look from '../jobs.module.css';
import { PayBar } from '../PayBar.tsx';
import { type JobsProfile, keysOf, lookingModes } from '../records.ts';
import { CorrectionsPanel } from './CorrectionsPanel.tsx';
import { FlagLists } from './FlagLists.tsx';
import styles from './LookingFor.module.css';
import { PlacesEditor } from './PlacesEditor.tsx';
import { currencyProblem, parsePay, payProblem } from './pay.ts';
import { RulesPanel } from './RulesPanel.tsx';

/** What the assistant takes into account when it judges a role or a company. */
export function LookingForPage() {
  return (
    <JobsPageFrame title="What I'm looking for" wide>
      <JobsLoadState read={useJobsProfile()}>
        {(profile) => (
          <>
            <Panel name="Your search">
              <AutosaveField label="Headline" record={storedProfile(profile)} field="headline" />
              <AutosaveField label="Summary" record={storedProfile(profile)} field="summary" />
            </Panel>
            <div className={look.pair}>
              <PlacesEditor />
              <PayPanel profile={profile} />
            </div>
            <FlagLists />
            <LookingModeChoice profile={profile} />
            <RulesPanel />
            <Panel name="About you">
              <AutosaveField
                label="Experience and what matters to you"
                type="textarea"
                rows={10}
                record={storedProfile(profile)}
                field="about_md"
              />
            </Panel>
            <CorrectionsPanel corrections={profile.corrections} />
          </>
        )}
      </JobsLoadState>
    </JobsPageFrame>
  );
}

/**
 * Two yearly amounts and a currency on one profile record, with a bar beneath that previews the
 * warning line from the stored profile, not from text still being typed.
 */
function PayPanel({ profile }: { profile: JobsProfile }) {
  const record = storedProfile(profile);
  const { pay_floor, pay_currency } = profile;
  // Both amounts follow the same rules: "52,000" passes payProblem and is parsed to 52000, "52,5"
  // is refused, and an empty field becomes null, which means no amount instead of zero.
  const amount = (field: 'pay_now' | 'pay_floor', label: string) => (
    <AutosaveField
      label={label}
      type="number"
      record={record}
      field={field}
      problemOf={payProblem}
      parse={parsePay}
    />
  );
  // The comparison is with null, so a floor of 0 still counts as a floor that has been set.
  const pay_note =
    pay_floor === null
      ? 'Set a pay floor to warn you about lower offers.'
      : 'Your warn-below line.';
  // PayBar draws a job, so the floor is passed as one whose lowest and highest pay are equal: a
  // floor of 52000 becomes the range 52000 to 52000. The currency field trims and uppercases, so "
  // eur" is stored as "EUR", and blank text as null.
  return (
    <Panel name="Pay">
      <div className={forms.formRow}>
        {amount('pay_now', 'Pay now, yearly')}
        {amount('pay_floor', 'Warn me below, yearly')}
      </div>
      <AutosaveField
        label="Currency (three letters)"
        record={record}
        field="pay_currency"
        problemOf={currencyProblem}
        parse={(text) => text.trim().toUpperCase() || null}
      />
      <PayBar
        job={{ pay_min: pay_floor, pay_max: pay_floor, pay_currency, pay_note }}
        profile={profile}
        scale
        emptyLabel="not set"
      />
    </Panel>
  );
}

/**
 * The checked button follows profile.looking and no local state, so what is shown can't drift from
 * the profile that the edit is based on.
 */
function LookingModeChoice({ profile }: { profile: JobsProfile }) {
  const changing = useProfileChanges();
  return (
    <Panel name="How you're looking">
      <div role="radiogroup" aria-label="How you're looking">
        {keysOf(lookingModes).map((looking) => (
          <label key={looking} className={styles.mode}>
            {lookingModes[looking]}
            <input
              type="radio"
              name="looking"
              checked={looking === profile.looking}
              onChange={() => changing.mutate(editTo(profile, { looking }))}
            />
          </label>
        ))}
      </div>
      <SaveFailureLine saving={changing}>
        Could not save how you're looking. Try again.
      </SaveFailureLine>
    </Panel>
  );
}

/*
 * Edits how the user hears about a follow-up's runs, without keeping any state of its own. The
 * fields read from the given record and report just the setting that changed, so the caller has to
 * merge it and pass the result back before the form shows it. The mode and the channel also decide
 * which further fields appear: a condition for one mode, an address for the channels that include
 * email.
 */
import { FormField } from '#/ui/fields/FormField.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import parts from './parts.module.css';
import type { FollowUpFields } from './records.ts';

const modes = [
  { value: 'conditional', label: 'Only when a condition is met' },
  { value: 'always', label: 'After every successful run' },
  { value: 'never', label: 'Never for results' },
] as const;

const channels = [
  { value: 'inbox', label: 'Inbox' },
  { value: 'email', label: 'Email' },
  { value: 'both', label: 'Inbox and email' },
] as const;

interface FollowUpNotifySettingsProps {
  value: FollowUpFields;
  /**
   * Receives only the changed key. Switching the mode away from conditional therefore leaves the
   * condition in the record, and its text is there again on switching back; the email address
   * survives a change of channel in the same way.
   */
  onChange: (changed: Partial<FollowUpFields>) => void;
}

export function FollowUpNotifySettings({ value, onChange }: FollowUpNotifySettingsProps) {
  // The failure alert doesn't depend on the mode, so it can stay on while results are set to
  // never.
  return (
    <section aria-label="Notifications" className={parts.section}>
      <h3 className={parts.heading}>Notify me</h3>
      <FormField label="When to notify">
        <Select
          options={modes}
          value={value.notification_mode}
          onChange={(notification_mode) => onChange({ notification_mode })}
        />
      </FormField>
      {value.notification_mode === 'conditional' && (
        <FormField label="Condition">
          <TextArea
            required
            maxLength={2000}
            rows={3}
            value={value.condition}
            onChange={(condition) => onChange({ condition })}
          />
        </FormField>
      )}
      <FormField label="Send to">
        <Select
          options={channels}
          value={value.channel}
          onChange={(channel) => onChange({ channel })}
        />
      </FormField>
      {value.channel !== 'inbox' && (
        <FormField label="Email address">
          <TextInput
            type="email"
            required
            maxLength={320}
            value={value.recipient_email ?? ''}
            onChange={(address) => onChange({ recipient_email: address || null })}
          />
        </FormField>
      )}
      <Checkbox
        label="Alert me in my inbox if a run fails"
        checked={value.notify_on_failure}
        onChange={(notify_on_failure) => onChange({ notify_on_failure })}
      />
      <p className={parts.note}>
        Quiet runs stay in this chat. Notifications are sent after the reply finishes successfully.
      </p>
    </section>
  );
}

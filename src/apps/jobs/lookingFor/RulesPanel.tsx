/*
 * Lists the rules in one section per kind and lets the user add, edit, reorder and remove them.
 * Sections holds the shared state: one order for all kinds, which rule is being edited and which
 * kind has its add form open. RuleEditor saves field by field through a stored record, while
 * RuleCreator collects a draft and sends it on submit. Rows and dragging come from OrderedEntry,
 * and the saving of a new order from useOrder.
 */
import { type FormEvent, useState } from 'react';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { takeFreeFocus } from '#/ui/kit/whenDrawn.ts';
import { Panel } from '#/ui/page/Panel.tsx';
import { AutosaveField } from '../AutosaveField.tsx';
import { storedEntry, useAddEntry, useRemoveEntry, useRules } from '../client.ts';
import { JobsLoadState, RecordFailureLine, SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import { type JobRule, keysOf, type RuleKind, ruleKindLabels } from '../records.ts';
import styles from './LookingFor.module.css';
import { AddEntryButton, OrderedEntry } from './OrderedEntry.tsx';
import { directions } from './order.ts';
import { type Order, useOrder } from './useOrder.ts';

/** Rules for companies that the user never wants, or wants only when they need a job. */
export function RulesPanel() {
  // Sections is a component of its own, because its hooks need the loaded rules, which are at hand
  // only inside this callback.
  return (
    <Panel name="Rules">
      <JobsLoadState read={useRules()} room="rules" guess={450}>
        {(rules) => <Sections rules={rules} />}
      </JobsLoadState>
    </Panel>
  );
}

/**
 * Sections follow the order of the kinds in ruleKindLabels, and a kind without rules still gets
 * its heading and its add button.
 */
function Sections({ rules }: { rules: JobRule[] }) {
  // Made from the rules of all kinds together: a move stays within one kind, but the order that is
  // sent names the saved rules of every kind.
  const order = useOrder('rules', rules);
  // One uuid for the whole panel, so opening a rule closes the one that was open. It also outlasts
  // a change of kind: the rule moves to another section and is still the edited one there.
  const [edited, setEdited] = useState<string>();
  // One kind at a time, so opening the form of one section closes that of another. The form's
  // onClose clears this only if it still holds the form's own kind; a late call then leaves a form
  // that was opened since alone.
  const [adding, setAdding] = useState<RuleKind>();
  return (
    <>
      {keysOf(ruleKindLabels).map((kind) => (
        <section key={kind} className={styles.rules} aria-label={ruleKindLabels[kind]}>
          <h3>{ruleKindLabels[kind]}</h3>
          <ul className={styles.entries}>
            {rules
              .filter((rule) => rule.kind === kind)
              .map((rule) => (
                <OrderedEntry
                  key={rule.uuid}
                  entry={rule}
                  order={order}
                  label={`Edit rule ${rule.name}`}
                  end={`${rule.caught_count} caught`}
                  onToggle={() => setEdited(edited === rule.uuid ? undefined : rule.uuid)}
                >
                  {edited === rule.uuid && (
                    <RuleEditor rule={rule} order={order} onClose={() => setEdited(undefined)} />
                  )}
                </OrderedEntry>
              ))}
          </ul>
          {adding === kind ? (
            <RuleCreator
              kind={kind}
              onClose={() => setAdding((open) => (open === kind ? undefined : open))}
            />
          ) : (
            <AddEntryButton onClick={() => setAdding(kind)}>Add a rule</AddEntryButton>
          )}
        </section>
      ))}
      <SaveFailureLine saving={order.saving}>Could not reorder rules. Try again.</SaveFailureLine>
    </>
  );
}

const failed = 'Could not change this rule. Try again.';

/**
 * The fields save themselves, so "Done" has nothing to send and just closes. The move buttons do
 * the same as a drag: order.canStep decides which are drawn, and the first and last rule of a kind
 * lack one.
 */
function RuleEditor({
  rule,
  order,
  onClose,
}: {
  rule: JobRule;
  order: Order;
  onClose: () => void;
}) {
  const { uuid, name } = rule;
  const record = storedEntry('rules', rule);
  const remove = useRemoveEntry('rules');
  return (
    <div ref={takeFreeFocus} className={styles.editor}>
      <AutosaveField label="Rule name" record={record} field="name" />
      <AutosaveField label="What this rule looks for" record={record} field="looks_for" />
      <AutosaveField label="Kind" options={ruleKindLabels} record={record} field="kind" />
      <div className={styles.buttons}>
        {directions.map(
          ([word, step]) =>
            order.canStep(rule, step) && (
              <Button
                key={word}
                variant="ghost"
                size="sm"
                className={look.wraps}
                onClick={() => order.step(rule, step)}
              >
                Move {name} {word}
              </Button>
            ),
        )}
        <Button
          variant="ghost"
          size="sm"
          onClick={() => {
            // Closed before the removal is sent, so that the uuid of a removed rule doesn't stay
            // behind as the edited one.
            onClose();
            remove.mutate(uuid);
          }}
        >
          Remove this rule
        </Button>
        <Button variant="ghost" size="sm" onClick={onClose}>
          Done
        </Button>
      </div>
      <RecordFailureLine record={record}>{failed}</RecordFailureLine>
    </div>
  );
}

/**
 * The kind is fixed by the section in which the form was opened; it can be changed later in the
 * editor.
 */
function RuleCreator({ kind, onClose }: { kind: RuleKind; onClose: () => void }) {
  // The kind is part of the name under which the draft is kept, so text begun for one kind doesn't
  // turn up in the form of another.
  const form = useForm({ name: '', looks_for: '' }, { keptAs: `new rule: ${kind}` });
  const { draft, change } = form;
  const add = useAddEntry('rules', form);
  // The trimmed values are what is sent and what the submit button checks. The required attribute
  // alone would accept a name of nothing but spaces.
  const rule = { name: draft.name.trim(), looks_for: draft.looks_for.trim(), kind };
  // There is no check for empty fields here: it relies on the disabled button, which also keeps
  // Enter in the name field from submitting.
  const submit = (event: FormEvent) => {
    event.preventDefault();
    add.mutate(rule, onClose);
  };
  return (
    <form className={styles.editor} onSubmit={submit}>
      <TextInput
        label="Rule name"
        autoFocus
        required
        maxLength={80}
        value={draft.name}
        onChange={(name) => change({ name })}
      />
      <FormField label="What this rule looks for">
        <TextArea
          rows={2}
          required
          maxLength={1000}
          value={draft.looks_for}
          onChange={(looks_for) => change({ looks_for })}
        />
      </FormField>
      <div className={look.row}>
        <Button type="submit" size="sm" disabled={!rule.name || !rule.looks_for} busy={add}>
          Add rule
        </Button>
        <Button variant="ghost" size="sm" onClick={onClose}>
          Done
        </Button>
        <CancelButton form={form} size="sm" />
      </div>
      <SaveFailureLine saving={add}>{failed}</SaveFailureLine>
    </form>
  );
}

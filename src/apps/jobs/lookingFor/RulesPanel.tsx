import { type FormEvent, useState } from 'react';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { AutosaveField } from '../AutosaveField.tsx';
import {
  useAddEntry,
  useChangeEntry,
  useRemoveEntry,
  useRules,
  useSaveLooksFor,
} from '../client.ts';
import { JobsLoadState, WriteFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import { type JobRule, keysOf, type RuleKind, ruleKindLabels } from '../records.ts';
import styles from './LookingFor.module.css';
import { AddEntryButton, OrderedEntry } from './OrderedEntry.tsx';
import { directions } from './order.ts';
import { type Order, useOrder } from './useOrder.ts';

/** Rules for companies that the user never wants, or wants only when they need a job. */
export function RulesPanel() {
  return (
    <Panel name="Rules">
      <JobsLoadState read={useRules()}>{(rules) => <Sections rules={rules} />}</JobsLoadState>
    </Panel>
  );
}

function Sections({ rules }: { rules: JobRule[] }) {
  const order = useOrder('rules', rules);
  const [edited, setEdited] = useState<string>();
  const [adding, setAdding] = useState<RuleKind>();
  const closeEditorOf = (uuid: string) => setEdited((open) => (open === uuid ? undefined : open));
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
                    <RuleEditor
                      rule={rule}
                      order={order}
                      onClose={() => closeEditorOf(rule.uuid)}
                    />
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
      <WriteFailureLine write={order.saving}>Could not reorder rules. Try again.</WriteFailureLine>
    </>
  );
}

const failed = 'Could not change this rule. Try again.';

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
  const changing = useChangeEntry('rules', uuid);
  const looksFor = useSaveLooksFor('rules', uuid);
  const { mutateAsync: save } = changing;
  const remove = useRemoveEntry('rules', onClose);
  return (
    <div className={styles.editor}>
      <AutosaveField record={uuid} label="Rule name" value={name} save={(name) => save({ name })} />
      <AutosaveField
        record={uuid}
        label="What this rule looks for"
        value={rule.looks_for}
        save={looksFor.save}
      />
      <AutosaveField
        record={uuid}
        label="Kind"
        options={ruleKindLabels}
        value={rule.kind}
        save={(kind) => save({ kind: kind as RuleKind })}
      />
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
          busy={remove.isPending}
          onClick={() => remove.mutate(uuid)}
        >
          Remove this rule
        </Button>
        <Button variant="ghost" size="sm" onClick={onClose}>
          Done
        </Button>
      </div>
      <WriteFailureLine write={[changing, remove]}>{failed}</WriteFailureLine>
    </div>
  );
}

function RuleCreator({ kind, onClose }: { kind: RuleKind; onClose: () => void }) {
  const { draft, change, forget } = useDraft({ name: '', looks_for: '' }, `job-rule-${kind}`);
  const close = () => {
    forget();
    onClose();
  };
  const add = useAddEntry('rules', close);
  const rule = { name: draft.name.trim(), looks_for: draft.looks_for.trim(), kind };
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!add.isPending) add.mutate(rule);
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
        <Button
          type="submit"
          size="sm"
          disabled={!rule.name || !rule.looks_for}
          busy={add.isPending}
        >
          Add rule
        </Button>
        <Button variant="ghost" size="sm" onClick={close}>
          Done
        </Button>
      </div>
      <WriteFailureLine write={add}>{failed}</WriteFailureLine>
    </form>
  );
}

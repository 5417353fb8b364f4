/*
 * Puts the ordered rules beside this week's unsorted time and opens the dialogs for both. The
 * lists only report what was picked, and the page keeps that in `editing` or `deleting`, which
 * decide whether a dialog is mounted. Filing an unsorted item and adding a rule therefore lead to
 * the same editor, with different starting values.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useDeleteRule, useTimeCategories, useTimeRules } from '../client.ts';
import { newestOf, type TimeRule } from '../records.ts';
import { TimeConfirmDialog } from '../TimeConfirmDialog.tsx';
import { TimeLoaded } from '../TimeLoaded.tsx';
import styles from '../time.module.css';
import { ruleDescription } from './rules.ts';
import { type RuleEditing, TimeRuleEditor } from './TimeRuleEditor.tsx';
import { TimeRuleList } from './TimeRuleList.tsx';
import { UnsortedThisWeek } from './UnsortedThisWeek.tsx';

export function TimeRulesPage() {
  const rules = useTimeRules();
  const { index } = useTimeCategories();
  // Undefined means closed, while an empty object is truthy and opens the editor for a blank rule.
  // Otherwise it carries either the rule to change or the item to file.
  const [editing, setEditing] = useState<RuleEditing>();
  const [deleting, setDeleting] = useState<TimeRule>();
  // In the editor's props, `rule` must come after the spread so that the newest fetched copy
  // replaces the one stored on opening. If the rule has left the list, the stored copy stays in
  // use. For a new rule it remains undefined, which makes the editor add instead of change.
  return (
    <PageFrame>
      <PageHeader
        title="Rules"
        summary="Rules sort desktop time into categories when you read it, so a new rule also sorts past time."
        actions={
          <Button size="sm" onClick={() => setEditing({})}>
            <Plus size={16} />
            Add rule
          </Button>
        }
      />
      <div className={styles.columns}>
        <SectionCard title="Rules, in order" label="Rules, in order">
          <TimeLoaded read={rules} what="rules" guess={600}>
            {(data) => (
              <TimeRuleList
                rules={data}
                index={index}
                onEdit={(rule) => setEditing({ rule })}
                onDelete={setDeleting}
              />
            )}
          </TimeLoaded>
        </SectionCard>
        <SectionCard title="Unsorted this week" label="Unsorted this week">
          <UnsortedThisWeek onFile={(item) => setEditing({ item })} />
        </SectionCard>
      </div>
      {editing && (
        <TimeRuleEditor
          {...editing}
          rule={editing.rule && newestOf(rules.data, editing.rule)}
          index={index}
          onClose={() => setEditing(undefined)}
        />
      )}
      {deleting && <DeleteRuleDialog rule={deleting} onClose={() => setDeleting(undefined)} />}
    </PageFrame>
  );
}

/**
 * Mounted only while a rule is picked, so the delete hook always has an id to work with. Closing
 * clears `deleting` and unmounts it.
 */
function DeleteRuleDialog({ rule, onClose }: { rule: TimeRule; onClose: () => void }) {
  return (
    <TimeConfirmDialog title="Delete rule" saving={useDeleteRule(rule.id)} onClose={onClose}>
      Delete the rule “{ruleDescription(rule)}”? Desktop time it sorted goes back to unsorted.
    </TimeConfirmDialog>
  );
}

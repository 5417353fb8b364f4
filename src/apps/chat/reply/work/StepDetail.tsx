/*
 * Shows what a call was given and what came back, with a footer for its name, duration and a copy
 * button. Input and output arrive as text and are parsed here to choose a view: a row for a
 * changed item, plain text, search results, a page that was read, or a tree for other data. The
 * components that mount this pass the id to which their own button refers.
 */
import { CircleAlert } from 'lucide-react';
import { memo, type ReactNode } from 'react';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import type { ChatToolStep } from '../../records.ts';
import { ChangeRow } from '../ChangeRow.tsx';
import { changeFromItem, isLinkablePath } from '../changes.ts';
import { formatStepDuration } from '../durations.ts';
import { isPlainObject, isText, parseJsonObject, parseToolOutput } from '../toolOutput.ts';
import { usesMonospaceOutput } from '../tools.ts';
import { JsonTree, LongTextOutput, PageReadResult, WebSearchResults } from './outputs.tsx';
import styles from './StepDetail.module.css';

interface StepDetailProps {
  id: string;
  step: ChatToolStep;
  duration: number | undefined;
}

/** The input and output of one call. */
export const StepDetail = memo(function StepDetail({ id, step, duration }: StepDetailProps) {
  // Takes both a failed status and an error text. A failed step without a text gets no error
  // section, and if it has no result either, it says that no output was returned. An error and a
  // result can appear together.
  const error = step.status === 'failed' && step.error;
  const hasResult = Boolean(step.item || step.output);
  return (
    <div id={id} className={styles.detail}>
      <StepInput text={step.input_summary} />
      {error && (
        <Section heading="Error">
          <div className={styles.error} role="alert">
            <CircleAlert size={16} strokeWidth={1.75} aria-hidden="true" />
            <LongTextOutput text={error} />
          </div>
        </Section>
      )}
      {hasResult && (
        <Section heading="Result">
          <StepResult step={step} />
        </Section>
      )}
      {!hasResult && !error && (
        <p className={styles.nothing}>
          {step.status === 'running' ? 'Waiting for the result…' : 'No output returned.'}
        </p>
      )}
      <div className={styles.footer}>
        <span>
          <code>{step.name}</code>
          {duration !== undefined && ` · ${formatStepDuration(duration)}`}
        </span>
        {step.output && (
          <CopyButton
            text={step.output}
            label="Copy tool output"
            showLabel
            visibleLabel="Copy output"
          />
        )}
      </div>
    </div>
  );
});

function StepInput({ text }: { text: string }) {
  const input = parseJsonObject(text);
  const members = Object.entries(input ?? {});
  // The two forms of input are empty in different ways: a parsed object when it has no members, as
  // with "{}", and text that gave no object when it has no characters. In both cases the whole
  // section is left out, heading included.
  if (input ? members.length === 0 : !text) return null;
  return (
    <Section heading="Input">
      {input ? (
        <dl className={styles.input}>
          {members.map(([key, value]) => (
            <div key={key}>
              <dt>
                <code>{key}</code>
              </dt>
              <dd>{isText(value) ? value : JSON.stringify(value)}</dd>
            </div>
          ))}
        </dl>
      ) : (
        <div className={styles.rawInput}>{text}</div>
      )}
    </Section>
  );
}

function StepResult({ step }: { step: ChatToolStep }) {
  const { item, name, status } = step;
  // An item without a link has no row, so show the output instead of nothing.
  if (item && (item.kind === 'file' || status === 'failed' || isLinkablePath(item.href))) {
    return (
      <div className={styles.change}>
        <ChangeRow change={changeFromItem(item, step)} />
      </div>
    );
  }
  // An item that got no row ends up here as well. If its step has no output, the title of the item
  // is shown as the output.
  const output = parseToolOutput(step.output || (item?.title ?? ''));
  if (output.kind === 'text') {
    return <LongTextOutput text={output.text} mono={usesMonospaceOutput(name)} />;
  }
  // Output that isn't an object, such as an array, is replaced by an empty object for the lookups
  // below. They then find nothing, and the tree gets the original value.
  const data = isPlainObject(output.value) ? output.value : {};
  if (name === 'web_search' && Array.isArray(data.results)) {
    return <WebSearchResults results={data.results} />;
  }
  // The special views need both the name of the tool and the member they are built on. If a known
  // tool returns something else, the tree still shows it.
  if (name === 'read_page' && isText(data.url)) return <PageReadResult page={data} />;
  return <JsonTree value={output.value} />;
}

function Section({ heading, children }: { heading: string; children: ReactNode }) {
  return (
    <section>
      <h2 className={styles.heading}>{heading}</h2>
      {children}
    </section>
  );
}

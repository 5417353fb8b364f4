import type { ReplySegment, ToolSegment } from '../segments.ts';
import { skillNameFromRead } from '../tools.ts';

/** An entry in the list of a reply's steps. A single call is a group of one. */
export type ProgressEntry =
  | Exclude<ReplySegment, ToolSegment>
  | { kind: 'group'; members: [ToolSegment, ...ToolSegment[]] }
  | { kind: 'skill'; name: string; call: ToolSegment };

/** Groups consecutive calls of one tool into one entry, and leaves out empty texts. */
export function groupToolSteps(segments: readonly ReplySegment[]): ProgressEntry[] {
  const entries: ProgressEntry[] = [];
  for (const segment of segments) {
    const last = entries.at(-1);
    const name = segment.kind === 'tool' && skillNameFromRead(segment.step);
    if (segment.kind !== 'tool') entries.push(segment);
    else if (name) entries.push({ kind: 'skill', name, call: segment });
    else if (last?.kind === 'group' && last.members[0].step.name === segment.step.name) {
      last.members.push(segment);
    } else entries.push({ kind: 'group', members: [segment] });
  }
  return entries.filter((entry) => !('text' in entry) || entry.text !== '');
}

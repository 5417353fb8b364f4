import { useState } from 'react';
import { Select, type SelectProps } from '#/ui/kit/Select.tsx';
import { type Issue, issueLabel } from './records.ts';

interface IssueSelectProps extends Omit<SelectProps<string>, 'options' | 'value' | 'onChange'> {
  issues: readonly Issue[];
  /** The label of the first option, which selects no issue. */
  none: string;
  value: number | null;
  onChange: (id: number | null) => void;
}

/** Selects one issue. There may be thousands of options, so they are created when the select is used. */
export function IssueSelect({ issues, none, value, onChange, ...select }: IssueSelectProps) {
  const [isWanted, setIsWanted] = useState(false);
  const listed =
    isWanted || issues.length <= 200 ? issues : issues.filter(({ id }) => id === value);
  return (
    <Select
      {...select}
      options={[
        { value: '', label: none },
        ...listed.map((issue) => ({ value: String(issue.id), label: issueLabel(issue) })),
      ]}
      value={value ?? ''}
      onChange={(id) => onChange(id ? Number(id) : null)}
      onPointerDown={() => setIsWanted(true)}
      onFocus={() => setIsWanted(true)}
    />
  );
}

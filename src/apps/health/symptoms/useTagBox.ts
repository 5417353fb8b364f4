import { type KeyboardEvent, useState } from 'react';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';

/** A text input that submits its text on Enter and on blur, and is then cleared. */
export function useTagBox(onAdd: (trimmed: string) => void) {
  const [value, setValue] = useState('');
  const add = () => {
    setValue('');
    if (value.trim()) onAdd(value.trim());
  };
  useSaveOnLeaving(add);
  const onKeyDown = ({ key, nativeEvent }: KeyboardEvent) => {
    if (key === 'Enter' && !nativeEvent.isComposing) add();
  };
  return {
    placeholder: 'Add a tag',
    maxLength: 40,
    value,
    onChange: setValue,
    onBlur: add,
    onKeyDown,
  };
}

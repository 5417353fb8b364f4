/*
 * Chooses the places something is for, or any place. The select adds one place at a time and the
 * chips below it take places away; both report the whole new list, and the parent holds it.
 */
import { ToggleChips } from '#/ui/kit/ChoiceButtons.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import type { Symptom } from '../../records.ts';
import { offeredPlaces } from './schedule.ts';

export interface PlaceFilterProps {
  symptom: Symptom;
  /** Null for any place. */
  places: string[] | null;
  onChange: (places: string[] | null) => void;
}

/** Keys are in lower case, so this can't be one. */
const anyPlace = 'ANY';

export function PlaceFilter({ symptom, places, onChange }: PlaceFilterProps) {
  const offered = offeredPlaces(symptom);
  // A chosen key that is not on offer any more still gets a chip, with the key itself as its
  // label, so it can be removed.
  const optionOf = (key: string) => ({ value: key, label: offered.get(key) ?? key });
  const unchosen = [...offered.keys()].filter((key) => !places?.includes(key));
  // An empty list is never reported. From null, choosing `arm` gives `['arm']`; taking that chip
  // away gives null again, which means any place. With places chosen, the select's value is empty,
  // ready for the next one.
  return (
    <>
      <Select
        label="For"
        placeholder={places ? 'Choose places' : undefined}
        options={[{ value: anyPlace, label: 'Any place' }, ...unchosen.map(optionOf)]}
        value={places ? '' : anyPlace}
        onChange={(key) => onChange(key === anyPlace ? null : [...(places ?? []), key])}
      />
      {places && (
        <ToggleChips
          label="Chosen places"
          hideLabel
          named
          options={places.map(optionOf)}
          values={places}
          onChange={(left) => onChange(left.length ? left : null)}
        />
      )}
    </>
  );
}

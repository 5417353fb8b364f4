import { HealthTypeLabel } from '../HealthTypeLabel.tsx';
import type { Remedy } from './records.ts';
import { nameWithStrength } from './treatmentTexts.ts';

/** The name of a remedy, with an icon if it is a medicine. */
export function RemedyName({
  remedy,
  withStrength = true,
}: {
  remedy: Remedy;
  withStrength?: boolean;
}) {
  const name = withStrength ? nameWithStrength(remedy) : remedy.name;
  return remedy.medicine_uuid ? (
    <HealthTypeLabel type="medicine">{name}</HealthTypeLabel>
  ) : (
    <span>{name}</span>
  );
}

import { HealthTypeLabel } from '../HealthTypeLabel.tsx';
import type { Remedy } from './records.ts';
import { nameWithStrength } from './treatmentTexts.ts';

/** A medicine's name carries its mark. */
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

import { useMedicines } from '../../medicines/client.ts';
import { useSymptomRemedies } from '../../remedies/client.ts';
import type { Remedy } from '../../remedies/records.ts';

/** The remedies of a symptom. A medicine that has just become one has its name from the medicines. */
export function useNamedRemedies(symptom: string) {
  const { data, ...read } = useSymptomRemedies(symptom);
  const medicines = useMedicines().data ?? [];
  const withName = (remedy: Remedy): Remedy => {
    const medicine = medicines.find(({ uuid }) => !remedy.name && uuid === remedy.medicine_uuid);
    return medicine ? { ...remedy, name: medicine.name, strength: medicine.strength } : remedy;
  };
  return { ...read, data: data?.every(({ name }) => name) ? data : data?.map(withName) };
}

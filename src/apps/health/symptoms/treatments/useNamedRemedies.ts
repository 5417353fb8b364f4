import { useMedicines } from '../../medicines/client.ts';
import { useSymptomRemedies } from '../../remedies/client.ts';

/** The remedies of a symptom. A medicine that has just become one has its name from the medicines. */
export function useNamedRemedies(symptom: string) {
  const { data, ...read } = useSymptomRemedies(symptom);
  const medicines = useMedicines().data ?? [];
  const named = data?.map((remedy) => {
    const medicine = medicines.find(({ uuid }) => !remedy.name && uuid === remedy.medicine_uuid);
    return medicine ? { ...remedy, name: medicine.name, strength: medicine.strength } : remedy;
  });
  return { ...read, data: named };
}

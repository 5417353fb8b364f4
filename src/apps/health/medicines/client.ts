import { useQuery } from '@tanstack/react-query';
import { getHealth, healthQueryKeys, inZone, useHealthUserId } from '../client.ts';
import type { Medicine } from './records.ts';

export const medicineQueryKeys = {
  all: ['health', 'medicines'],
  query: (userId: string, path: string, params: object = {}) =>
    ['health', 'medicines', userId, path, params] as const,
  mutation: healthQueryKeys.medicineWrite,
} as const;

export const useMedicines = () => useMedicineQuery<Medicine[]>('', inZone());

/** Fresh for only 30 s: doses are also answered in the phone's notifications. */
export function useMedicineQuery<T>(path: string, params: object = {}) {
  const userId = useHealthUserId();
  return useQuery({
    queryKey: medicineQueryKeys.query(userId, path, params),
    queryFn: ({ signal }) => getHealth<T>(`/medicines${path}`, params, signal),
    enabled: userId !== '',
    staleTime: 30_000,
  });
}

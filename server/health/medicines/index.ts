import type { HealthArea } from '../area.ts';
import { medicinesTrend } from './doses.ts';
import { medicineRoutes } from './routes.ts';
import { writeSampleMedicines } from './sample.ts';

/** Medicines with their doses and stock. The server sends no alarms: the phone does. */
export const medicines: HealthArea = {
  routes: [medicineRoutes],
  trends: medicinesTrend,
  samples: { 'health-medicines': writeSampleMedicines },
};

/*
 * Assembles the symptoms area from its routes, the rules for its episodes, its day and trend views
 * and its sample writers, so that they can be plugged in as one `HealthArea`.
 */
import type { HealthArea } from '../area.ts';
import { episodeRules } from './episodeRules.ts';
import { mediaRoutes } from './mediaRoutes.ts';
import { planOfDay } from './plan.ts';
import { remedyRoutes } from './remedyRoutes.ts';
import { symptomRoutes } from './routes.ts';
import { writeSampleFlares } from './sampleFlares.ts';
import { writeSampleHeadaches } from './sampleHeadaches.ts';
import { storedSymptoms, symptomsOfDays, symptomTrends } from './symptoms.ts';

/** Symptoms and their remedies. Each episode is an event. */
export const symptoms: HealthArea = {
  routes: [symptomRoutes, remedyRoutes, mediaRoutes],
  events: { episode: episodeRules },
  day: symptomsOfDays,
  trends: symptomTrends,
  // Joins the plans of all symptoms into one flat list for the day.
  treatments: (health, date) =>
    storedSymptoms(health).flatMap((symptom) => planOfDay(health, symptom, date)),
  samples: { 'health-headaches': writeSampleHeadaches, 'health-flares': writeSampleFlares },
};

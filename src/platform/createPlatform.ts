import type { Platform } from './platform.ts';
import { createWebPlatform } from './webPlatform.ts';

/** Chooses the shell around the page. */
export async function createPlatform(): Promise<Platform> {
  return createWebPlatform();
}

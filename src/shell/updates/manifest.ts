import * as z from 'zod/mini';
import { apiUrl } from '#/api/serverBase.ts';
import type { PlatformInfo, ShellManifest } from '#/platform/platform.ts';

const bridgeVersion = z.int().check(z.minimum(0));
const someText = z.string().check(z.minLength(1));

const manifestSchema: z.ZodMiniType<ShellManifest> = z.object({
  build: someText,
  builtAt: z.optional(z.iso.datetime({ offset: true })),
  requires: z.object({ desktop: bridgeVersion, android: bridgeVersion }),
  bundle: z.object({
    url: someText,
    sha256: z.string().check(z.regex(/^[0-9a-f]{64}$/)),
    size: z.int().check(z.positive()),
  }),
});

/** The interface build that the chosen server offers, or null if there is none. */
export async function fetchShellManifest(): Promise<ShellManifest | null> {
  const response = await fetch(apiUrl('/shell/manifest.json'), { cache: 'no-store' });
  if (!response.ok) return null;
  return manifestSchema.safeParse(await response.json()).data ?? null;
}

/** The build of the running page, as named in a manifest. */
export function runningBuild(): string | null {
  return document.querySelector('script[type="module"][src]')?.getAttribute('src') || null;
}

export function needsNewerShell(manifest: ShellManifest, info: PlatformInfo): boolean {
  return info.shell !== 'web' && manifest.requires[info.shell] > info.bridgeVersion;
}

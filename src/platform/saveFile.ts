import type { Platform } from './platform.ts';

/** Saves a file through the shell, or as a download if the shell has no way to save files. */
export async function saveFile(platform: Platform, file: File): Promise<void> {
  if (platform.fileSave) return platform.fileSave.save(file);
  const address = URL.createObjectURL(file);
  const link = document.createElement('a');
  link.href = address;
  link.download = file.name;
  link.hidden = true;
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}

/*
 * Turns a drop into the text of its SKILL.md and the paths of its other files. Folders are walked
 * level by level into a flat list, so the first match is the topmost. If the drop gives no
 * entries, its plain files are used.
 */
import { ApiError } from '#/api/ApiError.ts';
import type { SkillFiles } from './client.ts';

const skillFileName = 'SKILL.md';
const noSkill = 'Drop a SKILL.md file or a folder that has one.';

/** The topmost SKILL.md of a drop. Call it during the event: its data is cleared afterwards. */
export async function readSkillDrop(drop: DataTransfer): Promise<SkillFiles> {
  // Runs before the first await, while the drop's data is still there. Items without an entry
  // become empty arrays, which flatMap removes.
  const entries = [...drop.items].flatMap((item) =>
    item.kind === 'file' ? (item.webkitGetAsEntry?.() ?? []) : [],
  );
  const files = entries.length ? await filesLevelByLevel(entries) : [...drop.files].map(looseFile);
  // The match is case-sensitive. Of two on the same level the first wins, and the other is listed
  // with the rest.
  const skillFile = files.find(({ name }) => name === skillFileName);
  if (!skillFile) throw new ApiError(noSkill, 415, noSkill);
  return {
    text: await (await skillFile.open()).text(),
    other_files: files.filter((file) => file !== skillFile).map(({ path }) => path),
  };
}

interface DroppedFile {
  name: string;
  path: string;
  open: () => Promise<File>;
}

const looseFile = (file: File): DroppedFile => ({
  name: file.name,
  path: file.name,
  open: async () => file,
});

/**
 * A level's files go before everything below it: /a/SKILL.md precedes /a/docs/SKILL.md. An empty
 * level ends the recursion.
 */
async function filesLevelByLevel(level: FileSystemEntry[]): Promise<DroppedFile[]> {
  if (!level.length) return [];
  const folders = level.filter((entry): entry is FileSystemDirectoryEntry => entry.isDirectory);
  const files = level
    .filter((entry): entry is FileSystemFileEntry => entry.isFile)
    .map((entry) => ({
      name: entry.name,
      path: entry.fullPath || entry.name,
      // Deferred until called, so only the SKILL.md is opened.
      open: () => new Promise<File>((resolve, reject) => entry.file(resolve, reject)),
    }));
  const below = await Promise.all(folders.map(childrenOf));
  return [...files, ...(await filesLevelByLevel(below.flat()))];
}

async function childrenOf(folder: FileSystemDirectoryEntry): Promise<FileSystemEntry[]> {
  const reader = folder.createReader();
  const children: FileSystemEntry[] = [];
  // A folder's entries come in batches, of which the last one is empty.
  for (;;) {
    const batch = await new Promise<FileSystemEntry[]>((resolve, reject) =>
      reader.readEntries(resolve, reject),
    );
    if (!batch.length) return children;
    children.push(...batch);
  }
}

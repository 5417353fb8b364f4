import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { FileViewerDialog } from './FileViewerDialog.tsx';
import type { ChatFile } from './records.ts';

interface FileViewer {
  open: (file: ChatFile) => void;
}

const FileViewerContext = createContext<FileViewer | null>(null);

/** Lets its children open a file in the viewer, one at a time. */
export function FileViewerProvider({ children }: { children: ReactNode }) {
  const [file, setFile] = useState<ChatFile | null>(null);
  const viewer = useMemo(() => ({ open: setFile }), []);
  return (
    <FileViewerContext value={viewer}>
      {children}
      {file && <FileViewerDialog key={file.id} file={file} onClose={() => setFile(null)} />}
    </FileViewerContext>
  );
}

/** The viewer of the nearest `FileViewerProvider`, or null outside one. */
export function useFileViewer(): FileViewer | null {
  return useContext(FileViewerContext);
}

/*
 * Lists the files of the server as buttons that open the viewer, next to two images given by their
 * workspace path and a set of save buttons on a pretended phone. The list comes from a query, and
 * both the buttons and the images sit inside the viewer's provider. The phone part has its own
 * platform, so its failing saves don't affect the rest of the page.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { PlatformProvider, usePlatform } from '#/platform/PlatformProvider.tsx';
import { listChatFiles } from '#/ui/files/client.ts';
import { DownloadShareButtons } from '#/ui/files/DownloadShareButtons.tsx';
import { FileViewerProvider, useFileViewer } from '#/ui/files/FileViewer.tsx';
import type { ChatFile } from '#/ui/files/records.ts';
import { WorkspaceImage } from '#/ui/files/WorkspaceImage.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';

export default function FilesPage() {
  // Switching it off removes the images altogether, so switching it on mounts new ones that have
  // to look up their files again.
  const [pictures, setPictures] = useState(true);
  const files = useQuery({
    queryKey: ['files'],
    queryFn: async () => (await listChatFiles()).data.files,
  });
  return (
    <main style={{ maxWidth: 480, padding: 16 }}>
      <h1>Files</h1>
      <FileViewerProvider>
        <Loaded read={files} loading="Loading files…" failed="Could not load files." canRetry>
          {(list) => list.map((file) => <OpenButton key={file.id} file={file} />)}
        </Loaded>
        <Button onClick={() => files.refetch()}>Read again</Button>
        <Button onClick={() => setPictures(!pictures)}>Pictures</Button>
        {pictures && (
          <>
            <WorkspaceImage path="/workspace/uploads/harbour-at-dusk.png" alt="The harbour" />
            <WorkspaceImage path="/workspace/Moving list.md" alt="No picture lies here" />
          </>
        )}
      </FileViewerProvider>
      <OnPhone />
    </main>
  );
}

/**
 * A component of its own because the hook has to be called below FileViewerProvider, which
 * FilesPage itself renders.
 */
function OpenButton({ file }: { file: ChatFile }) {
  const viewer = useFileViewer();
  return (
    <Button variant="ghost" onClick={() => viewer?.open(file)}>
      {file.name}
    </Button>
  );
}

/** A phone that first fails to save, whose user then cancels, then saves. */
function OnPhone() {
  const platform = usePlatform();
  const [saves, setSaves] = useState(0);
  // The count goes up before anything is thrown, so failed attempts are counted too. The checks
  // use the count from before the click: 0 fails, 1 ends in an AbortError, which is how browsers
  // report that the user cancelled, and from 2 on it succeeds.
  const save = async () => {
    setSaves(saves + 1);
    if (saves === 0) throw new Error('No room');
    if (saves === 1) throw new DOMException('Closed', 'AbortError');
  };
  // Copies the platform and replaces just the shell and the way to save, for this part of the tree
  // alone.
  return (
    <PlatformProvider
      platform={{ ...platform, info: { ...platform.info, shell: 'android' }, fileSave: { save } }}
    >
      <div style={{ display: 'flex', flexWrap: 'wrap' }}>
        <DownloadShareButtons
          blob={new Blob(['text'])}
          url={undefined}
          name="a.txt"
          downloadLabel="Save on phone"
        />
      </div>
      <output>{saves} saves</output>
    </PlatformProvider>
  );
}

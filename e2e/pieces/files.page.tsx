import { useQuery } from '@tanstack/react-query';
import { listChatFiles } from '#/ui/files/client.ts';
import { FileViewerProvider, useFileViewer } from '#/ui/files/FileViewer.tsx';
import type { ChatFile } from '#/ui/files/records.ts';
import { WorkspaceImage } from '#/ui/files/WorkspaceImage.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';

export default function FilesPage() {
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
        <WorkspaceImage path="/workspace/uploads/harbour-at-dusk.png" alt="The harbour" />
        <p>
          <WorkspaceImage path="/workspace/Moving list.md" alt="No picture lies here" />
        </p>
      </FileViewerProvider>
    </main>
  );
}

function OpenButton({ file }: { file: ChatFile }) {
  const viewer = useFileViewer();
  return (
    <Button variant="ghost" onClick={() => viewer?.open(file)}>
      {file.name}
    </Button>
  );
}

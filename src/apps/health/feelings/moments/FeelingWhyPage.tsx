/*
 * Opens the editor for the moment named in the route, and owns its removal. The outer component
 * only reads the route; the inner one loads the moment and chooses between editor, loading line
 * and failure.
 */
import { useNavigate, useParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { useRemoveMoment } from '../client.ts';
import { feelingsDayPath, feelingsTrail } from '../paths.ts';
import { MomentWhyEditor } from './MomentWhyEditor.tsx';
import { useKeptMoment } from './useKeptMoment.ts';

export function FeelingWhyPage() {
  const { moment = '' } = useParams();
  // The key remounts everything for another moment, so no draft or removal state carries over.
  return <MomentWhy key={moment} uuid={moment} />;
}

function MomentWhy({ uuid }: { uuid: string }) {
  const { date, kept, isLoading, failure } = useKeptMoment(uuid);
  const navigate = useNavigate();
  // Not in the editor, which unmounts as soon as the day no longer lists the moment.
  const removal = useRemoveMoment(uuid);
  // Replaces the history entry, so that Back doesn't lead to a moment that is gone.
  const leave = () => navigate(feelingsDayPath(date), { replace: true });
  // During and after a removal the moment can already be missing. The loading line then covers the
  // time until `leave` has navigated, where the failure would otherwise flash up.
  return (
    <PageFrame narrow breadcrumbs={[...feelingsTrail(date), { label: 'What is behind it' }]}>
      {kept ? (
        <MomentWhyEditor
          {...kept}
          removal={removal}
          onRemove={() => removal.mutate(undefined, leave)}
        />
      ) : isLoading || removal.isPending || removal.isSuccess ? (
        <LoadingLine>Loading feeling…</LoadingLine>
      ) : (
        <Notice tone="error">{failure}</Notice>
      )}
    </PageFrame>
  );
}

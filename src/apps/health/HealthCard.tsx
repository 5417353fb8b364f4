import { Panel, type PanelProps } from '#/ui/page/Panel.tsx';
import { HealthTypeIcon } from './HealthTypeIcon.tsx';
import type { HealthType } from './healthTypes.ts';

export interface HealthCardProps extends Omit<PanelProps, 'framed' | 'compactHeader'> {
  kind: HealthType;
}

/** An area's card on a page of Health. It has a frame if it links to a page of its own. */
export function HealthCard({ kind, icon, ...panel }: HealthCardProps) {
  return (
    <Panel
      {...panel}
      icon={icon ?? <HealthTypeIcon type={kind} size="sm" inline />}
      framed={Boolean(panel.href)}
      compactHeader={kind === 'steps'}
    />
  );
}

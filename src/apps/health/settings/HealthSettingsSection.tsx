/*
 * Puts the Health settings into the frame that the caller passes in, so the surroundings can
 * differ while the content stays the same. No data is handed to the blocks; only the nudges block
 * is told which kind to show.
 */
import type { ComponentType } from 'react';
import type { SettingsFrameProps } from '#/ui/app/app.ts';
import section from '../ChartSection.module.css';
import { TrackerSettings } from '../drinks/TrackerSettings.tsx';
import { HealthNudgesSettings } from '../phone/HealthNudgesSettings.tsx';
import { SymptomOrderSettings } from '../symptoms/SymptomOrderSettings.tsx';
import { WatchSettings } from './WatchSettings.tsx';

export function HealthSettingsSection({ Frame }: { Frame: ComponentType<SettingsFrameProps> }) {
  return (
    <Frame section="health">
      <div className={section.column}>
        <SymptomOrderSettings />
        <TrackerSettings />
        <HealthNudgesSettings kind="episode" />
        <WatchSettings />
      </div>
    </Frame>
  );
}

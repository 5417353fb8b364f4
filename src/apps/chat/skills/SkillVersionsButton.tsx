/*
 * Opens the dialog with a skill's versions from a button that carries a dot while a newer shipped
 * text waits. The button owns the open state, and the dialog reports its closing through the same
 * setter. The header form takes the skill's name from the address instead of a prop.
 */
import { History } from 'lucide-react';
import { useId, useState } from 'react';
import { useMatch } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useSkill } from './client.ts';
import styles from './SkillVersionsButton.module.css';
import { SkillVersionsDialog } from './SkillVersionsDialog.tsx';

interface SkillVersionsButtonProps {
  name: string;
  compact?: boolean;
  /** When it resolves to false, the dialog stays closed. */
  beforeOpen?: () => Promise<boolean>;
}

export function SkillVersionsButton({ name, compact, beforeOpen }: SkillVersionsButtonProps) {
  const [open, setOpen] = useState(false);
  // The aria-label of the full-size button replaces its content as the accessible name, so the
  // dot's words reach screen readers as a description through this id.
  const dotId = useId();
  const hasUpdate = useSkill(name).data?.has_ostrel_update;
  const button = {
    title: 'Versions',
    className: classes(styles.button, compact && styles.compact),
    'aria-describedby': hasUpdate ? dotId : undefined,
    // Without beforeOpen the await gives undefined, which ?? turns into true. An || would also
    // turn a false answer into true and open the dialog against it.
    onClick: async () => setOpen((await beforeOpen?.()) ?? true),
  };
  const icon = <History size={compact ? 20 : 16} strokeWidth={1.75} aria-hidden="true" />;
  const dot = hasUpdate && (
    <span id={dotId} className={styles.dot} role="img" aria-label="Ostrel has a new version" />
  );
  return (
    <>
      {compact ? (
        <IconButton label="Versions" {...button}>
          {icon}
          {dot}
        </IconButton>
      ) : (
        <Button variant="ghost" aria-label="Versions" {...button}>
          {icon}
          Versions
          {dot}
        </Button>
      )}
      <SkillVersionsDialog name={name} open={open} onOpenChange={setOpen} />
    </>
  );
}

/** In the header of a skill's page on a phone. */
export function HeaderVersionsButton() {
  // The pattern has to match the whole path: /chat/skills/x gives "x", while /chat/skills/x/edit
  // gives no name and so no button.
  const name = useMatch('/chat/skills/:name')?.params.name;
  return useDeviceClass() === 'mobile' && name && <SkillVersionsButton name={name} compact />;
}

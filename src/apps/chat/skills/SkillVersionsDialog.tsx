/*
 * Lists a skill's versions in a dialog, the active one on top, and gives each of the others a link
 * to look at it more closely. The skill is read as well, because its source decides how an owner
 * is worded and whether the override can be removed. The open state belongs to the caller, so
 * following a link or removing the override closes the dialog through onOpenChange.
 */
import { ArrowRight } from 'lucide-react';
import { Link } from 'react-router';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useSkill, useSkillVersions } from './client.ts';
import parts from './parts.module.css';
import { RemoveOverrideButton } from './RemoveOverrideButton.tsx';
import {
  formatDayMonth,
  ownerWords,
  type SkillVersion,
  skillPath,
  versionNote,
} from './records.ts';
import styles from './SkillVersionsDialog.module.css';

interface SkillVersionsDialogProps {
  name: string;
  open: boolean;
  onOpenChange: (open: boolean) => void;
}

export function SkillVersionsDialog({ name, open, onOpenChange }: SkillVersionsDialogProps) {
  const skill = useSkill(name).data;
  // The open flag enables this query, so a closed dialog does not fetch the versions.
  const read = useSkillVersions(name, open);
  const close = () => onOpenChange(false);
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogContent title="Versions" closeLabel="Close versions" sheet>
        <Loaded
          read={read}
          loading="Loading versions…"
          failed="Could not load versions."
          canRetry
          guess={200}
        >
          {(versions) => (
            <ul className={styles.list}>
              {activeFirst(versions).map((version) => (
                <li key={version.id}>
                  <span className={parts.dot} data-filled={version.is_active} />
                  <div className={styles.words}>
                    {ownerWords(version, skill)}{' '}
                    {version.is_new && (
                      <Badge variant="info" size="sm">
                        New
                      </Badge>
                    )}
                    <p className={parts.note}>
                      {formatDayMonth(version.date)} · {versionNote(version)}
                    </p>
                  </div>
                  {!version.is_active && (
                    <VersionLink name={name} version={version} onClick={close} />
                  )}
                </li>
              ))}
            </ul>
          )}
        </Loaded>
        {skill?.source === 'override' && <RemoveOverrideButton name={name} onRemoved={close} />}
      </DialogContent>
    </Dialog>
  );
}

/**
 * Sorts a copy, because sort works in place and the array is the query's own data. The flags count
 * as 1 and 0, and equal ones keep their order, as sort is stable: with active flags false, true,
 * false, the second version comes first, followed by the first and the third.
 */
const activeFirst = (versions: SkillVersion[]) =>
  [...versions].sort((one, other) => Number(other.is_active) - Number(one.is_active));

interface VersionLinkProps {
  name: string;
  version: SkillVersion;
  onClick: () => void;
}

/**
 * Being new goes before the owner: such a version leads to the change screen, any other to the
 * comparison, with its id in the query string. The id is encoded, so that a character such as & or
 * # in it cannot cut it short.
 */
function VersionLink({ name, version, onClick }: VersionLinkProps) {
  if (version.is_new) {
    return (
      <Link to={skillPath(name, 'change')} aria-label="See Ostrel's change" onClick={onClick}>
        <ArrowRight size={16} aria-hidden="true" />
      </Link>
    );
  }
  const whose = version.owner === 'ostrel' ? "Ostrel's" : 'your';
  return (
    <Link
      to={`${skillPath(name, 'compare')}?with=${encodeURIComponent(version.id)}`}
      className={parts.link}
      aria-label={`Compare ${whose} ${formatDayMonth(version.date)} text`}
      onClick={onClick}
    >
      Compare
    </Link>
  );
}

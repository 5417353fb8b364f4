export interface UpdateState {
  /** "ready": a newer interface has been downloaded; "needs-newer-app": it can't run in this shell. */
  build: 'none' | 'ready' | 'needs-newer-app';
  /** The version of a newer app that is available. */
  release: string | null;
  /** When the running interface was built. */
  interfaceDate: string | null;
  checkedAt: number | null;
  checkError: string | null;
  checking: boolean;
  /** Whether the running build is the one that the server offers. */
  current: boolean;
  /** Whether the dialog is open. */
  open: boolean;
  /** The part that is currently being updated. */
  busy: 'interface' | 'app' | null;
  /** Why the last step failed. */
  error: string | null;
  /** Whether the user must first allow the app to install its releases. */
  permission: boolean;
  /** Whether a notification leads the user back after installing. */
  notifies: boolean;
  /** Whether updating at once would have lost unsaved work. */
  unsaved: boolean;
}

export type ChangeUpdateState = (change: Partial<UpdateState>) => void;

export interface UpdateState {
  /** "ready": a newer interface is downloaded; "needs-newer-app": it can't run in this shell. */
  build: 'none' | 'ready' | 'needs-newer-app';
  /** The version of a newer app that can be installed. */
  release: string | null;
  /** When the running interface was built. */
  interfaceDate: string | null;
  checkedAt: number | null;
  checkError: string | null;
  checking: boolean;
  /** The server offers the very build that runs. */
  current: boolean;
  /** The dialog is open. */
  open: boolean;
  /** What is being replaced at this moment. */
  busy: 'interface' | 'app' | null;
  /** Why the last step failed. */
  error: string | null;
  /** The user must first allow the app to install its releases. */
  permission: boolean;
  /** A notification brings the user back after installing. */
  notifies: boolean;
  /** Updating at once would have lost what the user was doing. */
  unsaved: boolean;
}

export type ChangeUpdateState = (change: Partial<UpdateState>) => void;

import type { FieldOperationRequest } from '../../offline/offlineTypes.ts';

/** A change that the crew enters. The screen adds the project and the issue time of the shown data. */
export type FieldWrite = Omit<FieldOperationRequest, 'projectId' | 'snapshotAt'>;

export interface FieldWrites {
  /**
   * Resolves to whether the change was stored. If it wasn't, the screen shows the error. `showStored` is called as
   * soon as the change is stored, before the rest of the screen updates.
   */
  readonly queueFieldWrite: (write: FieldWrite, showStored?: () => Promise<void>) => Promise<boolean>;
  /** For dialogs, which stay open after a failure and show it as well. Rejects if the change couldn't be stored. */
  readonly queueFromDialog: (write: FieldWrite) => Promise<void>;
}

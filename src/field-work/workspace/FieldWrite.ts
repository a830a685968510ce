import type { FieldOperationRequest } from '../../offline/offlineTypes.ts';

/** A change that the crew enters. The project, and how old the shown data is, are the screen's to add. */
export type FieldWrite = Omit<FieldOperationRequest, 'projectId' | 'snapshotAt'>;

export interface FieldWrites {
  /**
   * Tells whether it is stored; a failure shows in the screen's error line. What `showStored` draws comes first, as soon as
   * it is stored, and the rest of the screen after it.
   */
  readonly queueFieldWrite: (write: FieldWrite, showStored?: () => Promise<void>) => Promise<boolean>;
  /** For dialogs, which show the failure themselves, too, and stay open. */
  readonly queueFromDialog: (write: FieldWrite) => Promise<void>;
}

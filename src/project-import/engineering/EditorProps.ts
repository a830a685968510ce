import type { EditorKind, EngineeringReview, SavedImpact } from '../../core/contracts/engineeringReview.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';

/** The props of every engineering editor. */
export interface EditorProps {
  readonly session: ImportSession;
  readonly review: EngineeringReview;
  readonly online: boolean;
  /** The task that the editor was opened from. */
  readonly groupId?: string;
  /**
   * Receives the result of a saved action and closes the editor. With `keepsInput`, an editor that contains unsaved
   * input stays open.
   */
  readonly onApplied: (
    session: ImportSession,
    review: EngineeringReview,
    impact: SavedImpact,
    keepsInput?: boolean,
  ) => void;
  readonly onClose: () => void;
}

/** Replaces the open editor with another one. */
export type OpenEditor = (kind: EditorKind, target?: string) => void;

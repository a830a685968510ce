import type { EditorKind, EngineeringReview, SavedImpact } from '../../core/contracts/engineeringReview.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';

/** What every engineering editor works with. */
export interface EditorProps {
  readonly session: ImportSession;
  readonly review: EngineeringReview;
  readonly online: boolean;
  /** The task that it was opened from. */
  readonly groupId?: string;
  /** Takes over what a saved action brought. The editor then closes; one that `keepsInput` only if nothing is typed in it. */
  readonly onApplied: (
    session: ImportSession,
    review: EngineeringReview,
    impact: SavedImpact,
    keepsInput?: boolean,
  ) => void;
  readonly onClose: () => void;
}

/** Puts another editor in the place of this one. */
export type OpenEditor = (kind: EditorKind, target?: string) => void;

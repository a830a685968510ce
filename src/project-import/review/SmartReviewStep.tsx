import type { ImportSession, ReviewAction } from '../../core/contracts/projectImports.ts';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly mutating: boolean;
  readonly errorMessage: string | undefined;
  /** Ends once the answer is there; false when it is a refusal. */
  readonly onReviewAction: (action: ReviewAction) => Promise<boolean>;
  readonly onOpenFullProject: () => void;
  readonly onAcceptResult: () => void;
}

export function SmartReviewStep(_: Props) {
  return null;
}

import type { ApplyResult, ImportSession } from '../../core/contracts/projectImports.ts';

interface Props {
  readonly session: ImportSession;
  readonly applyResult: ApplyResult | undefined;
  readonly errorMessage: string | undefined;
  readonly onStartNew: () => void;
}

export function ResultStep(_: Props) {
  return null;
}

import type { ImportDiff, ImportSession } from '../../core/contracts/projectImports.ts';

interface Props {
  readonly session: ImportSession;
  readonly diff: ImportDiff;
  readonly warningsAcknowledged: boolean;
  readonly onAcknowledgeChange: (acknowledged: boolean) => void;
  readonly allowSeparateProjectCopy: boolean;
  readonly onAllowSeparateProjectCopyChange: (allowed: boolean) => void;
  readonly separateProjectName: string;
  readonly onSeparateProjectNameChange: (name: string) => void;
}

export function ValidationStep(_: Props) {
  return null;
}

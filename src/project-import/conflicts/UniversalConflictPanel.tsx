import type { ImportSession } from '../../core/contracts/projectImports.ts';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
  readonly onOpenSourceRow: (sheet: string, row?: number, column?: string) => void;
}

/** What the workbook leaves to be decided, and everything that was corrected in it. */
export function UniversalConflictPanel(_props: Props) {
  return null;
}

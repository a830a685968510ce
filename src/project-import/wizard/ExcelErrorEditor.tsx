import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
}

/** Keeps the place of the workbook's corrections. */
export function ExcelErrorEditor(_: Props) {
  return <ComingScreen />;
}

import { ComingScreen } from '../../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  /** Administrators review the reports. */
  readonly admin: boolean;
}

/** What people have reported as wrong in a project. */
export function ErrorReportCenter(_props: Props) {
  return <ComingScreen />;
}

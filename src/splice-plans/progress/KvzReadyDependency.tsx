import type { MuffeSpliceAssignment, PopSpliceAssignment } from '../../core/contracts/splicePlans.ts';

interface Props {
  readonly projectId: string;
  readonly assignment: Pick<MuffeSpliceAssignment | PopSpliceAssignment, 'id' | 'requiresKvzReady'>;
  /** Of the plan. */
  readonly version: number;
  readonly editable: boolean;
}

/** Whether a splice has to wait until its cabinet is ready. */
export function KvzReadyDependency(_props: Props) {
  return null;
}

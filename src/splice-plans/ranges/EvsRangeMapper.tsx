interface Props {
  readonly projectId: string;
  readonly popId: string;
  readonly planId: string;
  /** Of the plan. */
  readonly version: number;
}

/** Places up to six tubes of a trunk on the free positions of one EVS. */
export function EvsRangeMapper(_props: Props) {
  return null;
}

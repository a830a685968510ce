interface Props {
  readonly projectId: string;
  readonly planId: string;
  /** Of the plan. */
  readonly version: number;
}

/** Splices a range of one cable's tubes onto an equally long range of another's. */
export function GroupRangeMapper(_props: Props) {
  return null;
}

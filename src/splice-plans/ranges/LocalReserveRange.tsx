interface Props {
  readonly projectId: string;
  readonly planId: string;
  readonly connectionId: string;
  /** Of the plan. */
  readonly version: number;
  readonly pop: boolean;
}

/** Reserves a whole range of one cable's free tubes at once. */
export function LocalReserveRange(_props: Props) {
  return null;
}

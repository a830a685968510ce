interface Props {
  readonly projectId: string;
  /** Lists only the splices that concern this cabinet, closure or POP. */
  readonly objectId?: string;
}

/** The splices of all approved plans. */
export function SpliceTaskDirectory(_props: Props) {
  return null;
}

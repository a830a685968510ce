interface Props {
  readonly projectId: string;
}

/** The splice units of all POPs of a project. */
export function EvsDirectory(_props: Props) {
  return null;
}

interface Props {
  readonly projectId: string;
}

/** The documents that a project was planned from. */
export function ReferenceDirectory(_props: Props) {
  return null;
}

interface Props {
  readonly projectId: string;
}

/** All cables of a project. */
export function CableDirectory(_props: Props) {
  return null;
}

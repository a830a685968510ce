interface Props {
  readonly projectId: string;
}

/** The latest comments on the objects of a project. */
export function ProjectComments(_props: Props) {
  return null;
}

interface Props {
  readonly projectId: string;
  readonly popId: string;
}

/** Whether the cables at a POP are installed. */
export function PopInstallationMilestone(_props: Props) {
  return null;
}

interface Props {
  readonly projectId: string;
  readonly planId: string;
  readonly planVersion: number;
}

/** What the source documents suggest for a closure's draft. */
export function PairProposalReview(_props: Props) {
  return null;
}

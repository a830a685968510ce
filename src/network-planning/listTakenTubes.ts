interface PlannedTubes {
  /** Those at a POP have no target. */
  readonly assignments: readonly { readonly sourceTubeId: string; readonly targetTubeId?: string }[];
  readonly reserves: readonly { readonly tubeId: string }[];
}

/** Ids of the tubes that the plan splices or keeps in reserve. */
export function listTakenTubes({ assignments, reserves }: PlannedTubes): Set<string> {
  const taken = new Set(reserves.map(({ tubeId }) => tubeId));
  for (const { sourceTubeId, targetTubeId } of assignments) {
    taken.add(sourceTubeId);
    if (targetTubeId) taken.add(targetTubeId);
  }
  return taken;
}

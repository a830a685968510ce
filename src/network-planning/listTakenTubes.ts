interface PlannedTubes {
  /** At a POP, assignments have no target tube. */
  readonly assignments: readonly { readonly sourceTubeId: string; readonly targetTubeId?: string }[];
  readonly reserves: readonly { readonly tubeId: string }[];
}

/** Returns the ids of the tubes that the plan splices or keeps in reserve. */
export function listTakenTubes({ assignments, reserves }: PlannedTubes): Set<string> {
  const taken = new Set(reserves.map(({ tubeId }) => tubeId));
  for (const { sourceTubeId, targetTubeId } of assignments) {
    taken.add(sourceTubeId);
    if (targetTubeId) taken.add(targetTubeId);
  }
  return taken;
}

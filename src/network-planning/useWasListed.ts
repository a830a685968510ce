import { useState } from 'react';
import type { PlanningCable } from '../core/contracts/networkPlanning.ts';

/**
 * Whether the chosen cable has been in the list. If it has and is missing now, it was removed or moved. If it hasn't,
 * the user has just laid it, and the list hasn't been refetched yet.
 */
export function useWasListed(cableId: string, cables: readonly PlanningCable[]): boolean {
  // A cable that is already chosen when the screen opens was in the list at that time.
  const [listedId, setListedId] = useState(cableId);
  if (cableId !== listedId && cables.some(({ id }) => id === cableId)) setListedId(cableId);
  return cableId === listedId;
}

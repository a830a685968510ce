import { useQueries } from '@tanstack/react-query';
import type { CableConnectionWithDrum } from '../../core/contracts/cables.ts';
import { cableQuery } from './cableQueries.ts';

/**
 * Fetches cables that are no longer in the list of an object. If the office has only moved a cable, its forms learn
 * where it ends now. A cable that no longer exists is returned unchanged.
 */
export function useCurrentCables(
  cables: readonly CableConnectionWithDrum[],
): readonly CableConnectionWithDrum[] {
  const answers = useQueries({ queries: cables.map((cable) => ({ ...cableQuery(cable), staleTime: 0 })) });
  return cables.map((cable, index) => answers[index]?.data ?? cable);
}

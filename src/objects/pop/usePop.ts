import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { PopDetail } from '../../core/contracts/pops.ts';
import { createFailureCount, pollEvery, polled } from './polls.ts';
import { type PopPlace, popPath } from './popPath.ts';

/** A POP as of a few seconds ago. */
export function usePop(place: PopPlace) {
  const [countFailures] = useState(createFailureCount);
  return useQuery({
    ...readQuery(queryKeys.reziz('pop', place.id), popPath(place), PopDetail),
    ...polled,
    refetchInterval: ({ state }) => pollEvery(countFailures(state)),
  });
}

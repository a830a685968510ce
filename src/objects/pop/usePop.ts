import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { createBackoffPoll } from '../../core/api/polls.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { PopDetail } from '../../core/contracts/pops.ts';
import { type PopPlace, popPath } from './popPath.ts';

export function usePop(place: PopPlace) {
  const [poll] = useState(createBackoffPoll);
  return useQuery({
    ...readQuery(queryKeys.reziz('pop', place.id), popPath(place), PopDetail, { lists: ['cables'] }),
    ...poll,
  });
}

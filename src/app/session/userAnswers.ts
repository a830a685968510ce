import type { QueryFilters } from '@tanstack/react-query';
import { sessionQueryKey } from '../../core/api/sessionQueryKey.ts';

/** Everything in the query cache but the session itself: it belongs to the user who asked for it. */
export const userAnswers: QueryFilters = {
  predicate: ({ queryKey }) => queryKey[0] !== sessionQueryKey[0],
};

import type { QueryClient } from '@tanstack/react-query';
import type { AuthSession } from '../contracts/accounts.ts';
import { queryKeys } from './queryKeys.ts';

/** Returns the id of the signed-in user; undefined if nobody is signed in. */
export function readUserId(cache: QueryClient): string | undefined {
  return cache.getQueryData<AuthSession | null>(queryKeys.session())?.user.id;
}

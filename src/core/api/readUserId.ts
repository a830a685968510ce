import type { QueryClient } from '@tanstack/react-query';
import type { AuthSession } from '../contracts/accounts.ts';
import { queryKeys } from './queryKeys.ts';

/** Who is signed in just now. */
export function readUserId(cache: QueryClient): string | undefined {
  return cache.getQueryData<AuthSession | null>(queryKeys.session())?.user.id;
}

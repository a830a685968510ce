import type { User } from '../../core/contracts/accounts.ts';

/** Returns a key for the user in the current role. A different key discards all drafts and remounts all screens. */
export function draftOwnerOf({ id, role }: User): string {
  return `${id}:${role}`;
}

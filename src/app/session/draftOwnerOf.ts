import type { User } from '../../core/contracts/accounts.ts';

/** Drafts, and everything on screen, belong to one user in one role. */
export function draftOwnerOf({ id, role }: User): string {
  return `${id}:${role}`;
}

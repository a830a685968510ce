import type { ReactNode } from 'react';
import { Navigate } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';

interface Props {
  readonly user: User;
  /** The path to which all other users are redirected. */
  readonly otherwise: string;
  readonly children: ReactNode;
}

export function ForAdmins({ user, otherwise, children }: Props) {
  return user.role === 'ADMIN' ? children : <Navigate to={otherwise} replace />;
}

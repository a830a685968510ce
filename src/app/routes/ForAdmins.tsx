import type { ReactNode } from 'react';
import { Navigate } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';

interface Props {
  readonly user: User;
  /** Where everybody else is sent. */
  readonly otherwise: string;
  readonly children: ReactNode;
}

export function ForAdmins({ user, otherwise, children }: Props) {
  return user.role === 'ADMIN' ? children : <Navigate to={otherwise} replace />;
}

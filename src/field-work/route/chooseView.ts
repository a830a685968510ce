import type { User } from '../../core/contracts/accounts.ts';

export interface ViewRequest {
  readonly path: string;
  readonly role: User['role'];
  readonly section?: string;
  readonly isMuffe: boolean;
  readonly hasServerScreen: boolean;
  /** Whether the URL asks for the server's screen. */
  readonly onlineDetails: boolean;
  readonly fieldWork: boolean;
}

export interface ViewChoice {
  readonly path: string;
  readonly view: 'server' | 'field';
}

/**
 * Chooses between the server's screen of an object and the field-work view of the device's data. The former choice
 * stays valid at the same path, unless the URL asks for the other view.
 */
export function chooseView(request: ViewRequest, former?: ViewChoice): ViewChoice {
  const { path, role, section, isMuffe, hasServerScreen, onlineDetails, fieldWork } = request;
  if (fieldWork) return { path, view: 'field' };
  if (onlineDetails) return { path, view: 'server' };
  if (isMuffe && section === 'splice-map') return { path, view: 'field' };
  if (former?.path === path) return former;
  return { path, view: hasServerScreen && role === 'ADMIN' ? 'server' : 'field' };
}

import { ApiError } from '../core/api/ApiError.ts';
import type { UserRole } from '../core/contracts/accounts.ts';

/** Who may open each section of a screen. */
export type Sections<Name extends string> = Readonly<Record<Name, 'everybody' | 'administrators'>>;

/** Returns the requested section, or the error to show if it doesn't exist or the user may not open it. */
export function openSection<Name extends string>(
  sections: Sections<Name>,
  asked: string,
  role: UserRole,
): Name | ApiError {
  if (!isAmong(sections, asked)) return new ApiError(404, 'NOT_FOUND');
  if (sections[asked] === 'administrators' && role !== 'ADMIN') return new ApiError(403, 'FORBIDDEN');
  return asked;
}

function isAmong<Name extends string>(sections: Sections<Name>, asked: string): asked is Name {
  return Object.hasOwn(sections, asked);
}

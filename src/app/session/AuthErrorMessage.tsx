import { ApiError } from '../../core/api/ApiError.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';

interface Props {
  readonly error: unknown;
  /** Whether the error belongs to a sign-in, so that a rate limit is shown as too many attempts to sign in. */
  readonly loginContext?: boolean;
}

export function AuthErrorMessage({ error, loginContext = false }: Props) {
  const isLoginLimit =
    loginContext && error instanceof ApiError && error.status === 429 && error.code === 'RATE_LIMITED';
  return <ErrorAlert error={isLoginLimit ? new ApiError(429, 'LOGIN_RATE_LIMITED') : error} />;
}

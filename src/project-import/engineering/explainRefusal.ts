import { translate } from '../../translations/translate.ts';
import { DetailedApiError } from '../wizard/DetailedApiError.ts';

/** Returns the error text for a failed fix, deferral or undo: the service's own message, if there is one. */
export function explainRefusal(error: unknown): string {
  const own = error instanceof DetailedApiError ? error.detailMessage : undefined;
  return own || translate('errors.SERVER_ERROR');
}

import { translate } from '../../translations/translate.ts';
import { DetailedApiError } from '../wizard/DetailedApiError.ts';

/** What the workspace shows when a fix, a deferral or an undo fails: the service's own words, if it has any. */
export function explainRefusal(error: unknown): string {
  const own = error instanceof DetailedApiError ? error.detailMessage : undefined;
  return own || translate('errors.SERVER_ERROR');
}

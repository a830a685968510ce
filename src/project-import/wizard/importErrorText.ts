import { translate, translateFirst } from '../../translations/translate.ts';
import { DetailedApiError } from './DetailedApiError.ts';

/** Returns the text that an engineering editor shows after a failure. */
export function importErrorText(error: unknown): string {
  if (!(error instanceof DetailedApiError)) return translate('errors.SERVER_ERROR');
  const { detailMessage, code } = error;
  return detailMessage || (translateFirst([`projectImport.errors.${code}`, `errors.${code}`]) ?? code);
}

import german from '../../src/translations/de.json' with { type: 'json' };
import russian from '../../src/translations/ru.json' with { type: 'json' };
import type { SignedInCall } from '../http/request.ts';
import { Refusal } from '../Refusal.ts';
import { languageOf } from './importRequests.ts';

const catalogues = { de: german, ru: russian };

/**
 * For requests whose refusals the client shows as text: adds the translated text of the code if a refusal has none.
 */
export function explainRefusals<Answer>(answer: (call: SignedInCall) => Answer) {
  return (call: SignedInCall): Answer => {
    try {
      return answer(call);
    } catch (error) {
      if (!(error instanceof Refusal) || error.explanation !== undefined) throw error;
      const { errors, projectImport } = catalogues[languageOf(call)];
      const words = new Map(Object.entries({ ...errors, ...projectImport.errors }));
      throw new Refusal(error.status, error.code, error.retryAfterSeconds, words.get(error.code));
    }
  };
}

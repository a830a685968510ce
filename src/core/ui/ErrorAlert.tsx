import { useErrorText } from './useErrorText.ts';

/** One line that tells a failure; nothing while there is none. */
export function ErrorAlert({ error }: { readonly error?: unknown }) {
  const errorText = useErrorText();
  return error ? <p role="alert">{errorText(error)}</p> : null;
}

import { useErrorText } from './useErrorText.ts';

interface Props {
  readonly error?: unknown;
  /** Where the screen's own wordings stand, if it has any. */
  readonly ownTexts?: string;
}

/** One line that tells a failure; nothing while there is none. */
export function ErrorAlert({ error, ownTexts }: Props) {
  const errorText = useErrorText(ownTexts);
  return error ? <p role="alert">{errorText(error)}</p> : null;
}

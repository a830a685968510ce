import { ApiError } from '../api/ApiError.ts';
import { useErrorText } from './useErrorText.ts';

interface Props {
  readonly error?: unknown;
  /** Where the screen's own wordings stand, if it has any. */
  readonly ownTexts?: string;
}

/** One line that tells a failure; nothing while there is none. */
export function ErrorAlert({ error, ownTexts }: Props) {
  const errorText = useErrorText(ownTexts);
  if (!error) return null;
  // It may still arrive: nothing has failed yet.
  const isWaiting = error instanceof ApiError && error.code === 'NOT_CONFIRMED';
  return (
    <p role="alert" className={isWaiting ? 'work-warning' : undefined}>
      {errorText(error)}
    </p>
  );
}

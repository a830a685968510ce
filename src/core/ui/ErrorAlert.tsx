import { ApiError } from '../api/ApiError.ts';
import { useErrorText } from './useErrorText.ts';

interface Props {
  readonly error?: unknown;
  /** The key below which the screen has its own error texts, if any. */
  readonly ownTexts?: string;
}

/** Shows an error in one line; nothing if there is no error. */
export function ErrorAlert({ error, ownTexts }: Props) {
  const errorText = useErrorText(ownTexts);
  if (!error) return null;
  // Not an error yet: the write may still be in flight.
  const isWaiting = error instanceof ApiError && error.code === 'NOT_CONFIRMED';
  return (
    <p role="alert" className={isWaiting ? 'work-warning' : undefined}>
      {errorText(error)}
    </p>
  );
}

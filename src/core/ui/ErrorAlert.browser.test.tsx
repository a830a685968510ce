import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import german from '../../translations/de.json';
import { ApiError } from '../api/ApiError.ts';
import { ErrorAlert } from './ErrorAlert.tsx';
import { ErrorState } from './ErrorState.tsx';
import { renderForTest } from './renderForTest.ts';

const { FORBIDDEN, SERVER_ERROR } = german.errors;

it.each([
  [new ApiError(403, 'FORBIDDEN'), FORBIDDEN],
  [new ApiError(400, 'NEVER_HEARD_OF'), SERVER_ERROR],
  [new Error('INCOMPLETE_DATA'), SERVER_ERROR],
])('shows a text for the error %o', async (error, text) => {
  renderForTest(<ErrorAlert error={error} />);
  await expect.element(page.getByRole('alert')).toHaveTextContent(text);
});

it('ErrorAlert is empty without an error, but ErrorState always shows a text', async () => {
  renderForTest(
    <>
      <ErrorAlert />
      <ErrorState />
    </>,
  );
  await expect.element(page.getByRole('alert')).toHaveTextContent(SERVER_ERROR);
});

import { ApiError } from '../../core/api/ApiError.ts';

/** An error that is shown with the service's own message, since only that names the objects concerned. */
export class DetailedApiError extends ApiError {
  readonly detailMessage: string | undefined;

  constructor({ status, code, hasOwnCode, serverMessage }: ApiError) {
    // A rate limit or any other answer without the service's own error code counts as a server error.
    super(status, status === 0 || hasOwnCode ? code : 'SERVER_ERROR', undefined, hasOwnCode);
    this.detailMessage = serverMessage;
  }
}

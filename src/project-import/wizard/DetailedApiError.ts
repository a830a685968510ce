import { ApiError } from '../../core/api/ApiError.ts';

/** A refusal that the service explains in its own words, since they name what it is about. */
export class DetailedApiError extends ApiError {
  readonly detailMessage: string | undefined;

  constructor({ status, code, hasOwnCode, serverMessage }: ApiError) {
    // A silent rate limit is a fault of the service like any other here.
    super(status, status === 0 || hasOwnCode ? code : 'SERVER_ERROR', undefined, hasOwnCode);
    this.detailMessage = serverMessage;
  }
}

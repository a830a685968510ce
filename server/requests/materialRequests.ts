import { request } from '../http/request.ts';
import { drumViews } from '../views/drumViews.ts';
import { companyOf } from './companyRequests.ts';

/** The company's stock. */
export const materialRequests = [
  request('GET /materials/summary', {}, (call) => ({ drums: drumViews(call.store, companyOf(call)) })),
];

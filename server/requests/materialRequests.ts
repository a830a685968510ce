import { request } from '../http/request.ts';
import { stockView } from '../views/stockView.ts';
import { companyOf } from './companyRequests.ts';

/** The company's stock. */
export const materialRequests = [
  request('GET /materials/summary', {}, (call) =>
    stockView(call.store, companyOf(call), call.query.get('projectId')),
  ),
];

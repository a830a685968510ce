import { createOperationFinder } from './createOperationFinder.ts';

/** The operations on one record in the whole queue, in local order. */
export const findQueuedOperations = createOperationFinder();

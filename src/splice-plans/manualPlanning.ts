import { createContext, useContext } from 'react';

/**
 * Whether the user plans splices by hand in network planning. The server then derives for each new splice whether
 * it must wait until a cabinet is ready.
 */
export const ManualPlanningContext = createContext(false);

export function useManualPlanning(): boolean {
  return useContext(ManualPlanningContext);
}

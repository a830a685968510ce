import { createContext, useContext } from 'react';

/** While a plan is made by hand, the server derives for each new splice which cabinet has to be ready first. */
export const ManualPlanningContext = createContext(false);

export function useManualPlanning(): boolean {
  return useContext(ManualPlanningContext);
}

import { createContext, useContext } from 'react';
import type { TextKey } from '../translations/translate.ts';

/** What is shown comes from a device that holds only a part of the project. */
export const PartialProjectContext = createContext(false);

/** The word that there is nothing, which only whoever has the whole project can know: else that the device has nothing. */
export function useEmptyText(text: TextKey, textOfPart: TextKey = 'deviceOffline.notLoaded'): TextKey {
  return useContext(PartialProjectContext) ? textOfPart : text;
}

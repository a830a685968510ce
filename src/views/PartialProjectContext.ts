import { createContext, useContext } from 'react';
import type { TextKey } from '../translations/translate.ts';

/** Whether the screen shows the data of a device that has only a part of the project. */
export const PartialProjectContext = createContext(false);

/**
 * Returns the text for an empty list. `text` says that the project has no such entries. A device with only a part
 * of the project can't know that, so it shows `textOfPart`: the device has none.
 */
export function useEmptyText(text: TextKey, textOfPart: TextKey = 'deviceOffline.notLoaded'): TextKey {
  return useContext(PartialProjectContext) ? textOfPart : text;
}

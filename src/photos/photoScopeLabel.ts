import type { PhotoScope } from '../core/contracts/photos.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { translate } from '../translations/translate.ts';

/** Names the subject of a photo. */
export function photoScopeLabel(scope: PhotoScope, caption = ''): string {
  const name = nameScope(scope);
  return [name, cleanLabel(caption, '')].filter(Boolean).join(' · ');
}

function nameScope(scope: PhotoScope): string {
  switch (scope.type) {
    case 'KVZ_CHECKLIST':
      return translate(`checklist.${scope.code}`);
    case 'MUFFE_CHECKLIST':
      return translate(`network.checklist.${scope.code}`);
    default:
      return translate(`photos.scope.${scope.type}`);
  }
}

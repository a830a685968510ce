import { translate, translateFirst } from '../../translations/translate.ts';

/** Why a splice has to wait, by the code of the reason: for which cabinet, where that is known. */
export function describeBlockReason(code: string, kvz?: string): string | undefined {
  return code === 'WORK_KVZ_NOT_READY' && kvz
    ? translate('muffePlan.blockedDetailKvz', { target: kvz })
    : translateFirst([`errors.${code}`]);
}

import { translate, translateFirst } from '../../translations/translate.ts';

/** Describes why a splice has to wait, by the code of the reason. Names the cabinet that it waits for, if known. */
export function describeBlockReason(code: string, kvz?: string): string | undefined {
  return code === 'WORK_KVZ_NOT_READY' && kvz
    ? translate('muffePlan.blockedDetailKvz', { target: kvz })
    : translateFirst([`errors.${code}`]);
}

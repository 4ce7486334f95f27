import { cutText } from '@/ui/cutText';

const PREVIEW_LENGTH = 130;

/** The beginning of a text. */
export const previewOf = (text: string): string => `${cutText(text, PREVIEW_LENGTH)}...`;

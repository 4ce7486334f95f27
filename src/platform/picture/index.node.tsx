import type { Picture as Contract, PreparePicture } from './types';

export const preparePicture: PreparePicture = () => {};

/** A plain image for tests that draw without a page. */
export const Picture: Contract = ({ uri, accessibilityLabel }) => <img src={uri} alt={accessibilityLabel ?? ''} />;

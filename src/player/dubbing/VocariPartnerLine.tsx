// not built yet: who made the voice, while a talk is heard in a dubbed language.
export const VocariPartnerLine = (_props: { readonly videoId: string }): null => null;

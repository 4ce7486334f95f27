/** Whether an answer's `Content-Type` is that of a page or of facts: no film or picture has it. */
export const isTextType = (type = ''): boolean => /^(text\/|application\/(json|xml|xhtml))/i.test(type);
